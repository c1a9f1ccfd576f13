/*
 * Collects what a new account needs, with some questions about the company, and sends it through
 * `AuthProvider`. The lists at the top describe the entries, and their keys are names of the
 * page's fields, where the answers are kept. `register` first lets `fault` look for something to
 * complain about; only if it finds nothing does `request` turn the fields into the form that is
 * sent.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { finishEntry } from '../../../components/entries/finish-entry';
import { goToNext } from '../../../components/entries/next-entry';
import { PageHeader } from '../../../components/frame/page-header';
import type { RegistrationRequest } from '../../../providers/cloud/auth';
import { AuthProvider } from '../../../providers/cloud/auth';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { validateEmail } from '../login/valid-email';

type Answer = 'yes' | 'no';

/**
 * Each `key` must match a field of `RegisterPage`, so the two are renamed together. The e-mail
 * address has the autocomplete value 'username' so that password managers save it as the login
 * name for the new password.
 */
const FIELDS = [
  { key: 'regFirstName', label: 'First Name', type: 'text', autocomplete: 'given-name' },
  { key: 'regLastName', label: 'Last Name', type: 'text', autocomplete: 'family-name' },
  { key: 'regCompanyName', label: 'Company Name', type: 'text', autocomplete: 'organization' },
  { key: 'regEmailAddress', label: 'Email', type: 'email', autocomplete: 'username' },
  { key: 'regUserPassword', label: 'Password', type: 'password', autocomplete: 'new-password' },
  { key: 'regUserPasswordCon', label: 'Password Confirmation', type: 'password', autocomplete: 'new-password' },
] as const;

const COUNTS = [
  {
    key: 'regNumTools',
    text: 'How many Bluetooth enabled tools do you plan to use within the next 12 months?',
  },
  { key: 'regNumTechs', text: 'How many employees in your company are technicians?' },
] as const;

const CHOICES = [
  { key: 'regToolsReimbursed', text: 'In your company, are technicians reimbursed for tool purchases?' },
  { key: 'regUseVelnor', text: 'Do you plan to use Velnor® with Zelvora?' },
] as const;

@Component({
  selector: 'page-register',
  imports: [FormsModule, IonButton, IonCheckbox, IonContent, IonHeader, IonSegment, IonSegmentButton, PageHeader],
  templateUrl: './register.page.html',
  styleUrls: ['../login/account.css', './register.page.css'],
})
export class RegisterPage {
  private readonly auth = inject(AuthProvider);
  private readonly dialogs = inject(Dialogs);

  readonly fields = FIELDS;
  readonly counts = COUNTS;
  readonly choices = CHOICES;
  readonly userPasswordConst = 6;

  regFirstName = '';
  regLastName = '';
  regCompanyName = '';
  regEmailAddress = '';
  regUserPassword = '';
  regUserPasswordCon = '';
  regMailingList = true;
  /**
   * As text, '0' counts as an answer in `fault`, where the number 0 would count as missing. The
   * same holds for `regNumTechs`.
   */
  regNumTools?: string;
  regNumTechs?: string;
  /**
   * Unset until answered, so that `fault` can tell an open question from a 'no'. A boolean
   * starting as false could not show that.
   */
  regToolsReimbursed?: Answer;
  regUseVelnor?: Answer;
  /** Unset until the e-mail field has been left. An invalid address is marked, but can be submitted. */
  invalidEmail?: boolean;

  validate(): void {
    this.invalidEmail = !validateEmail(this.regEmailAddress);
  }

  /** Enter leads to the next entry; the questions that follow the last one are answered by tapping. */
  goOn(event: Event): void {
    // Without this, Enter would also do what the browser does by default, such as submitting a
    // surrounding form.
    event.preventDefault();
    goToNext(event.target as HTMLElement);
  }

  async register(): Promise<void> {
    // Comes before `fault` and `request` read the fields, so that both see the finished entry.
    finishEntry();
    const fault = this.fault();
    if (fault) await this.dialogs.tell(...fault, 'OK');
    else await this.auth.register(this.request());
  }

  /**
   * Gives only the first fault, as title and text for the dialog, or null if there is none.
   * Missing entries come first, so an empty form isn't answered with a complaint about the
   * password.
   */
  private fault(): [title: string, text: string] | null {
    const { regFirstName: first, regLastName: last, regUserPassword: password } = this;
    // The company isn't needed, since `request` puts the person's name in its place. The passwords
    // are left to the next check, which refuses empty ones by their length.
    const needed = [
      this.regEmailAddress,
      this.regNumTools,
      this.regNumTechs,
      this.regToolsReimbursed,
      this.regUseVelnor,
    ];
    if (![first, last, ...needed].every(Boolean))
      return ['Missing Information', 'Please make sure you have entered all information.'];
    // 'abcde' typed twice matches but is too short; 'abcdef' and 'abcdeg' are long enough but
    // differ.
    if (password !== this.regUserPasswordCon || password.length < this.userPasswordConst)
      return ['Invalid Password', 'Please make sure your password is at least six (6) characters long and matches.'];
    // Empty names were caught above, so this concerns names of a single character.
    if (first.length < 2 || last.length < 2)
      return ['Invalid Name', 'Please make sure your first and last name are each at least 2 characters long.'];
    return null;
  }

  /**
   * Called only after `fault` has returned null, so the counts are there and the empty texts below
   * merely satisfy the types.
   */
  private request(): RegistrationRequest {
    // From 'Ann' and 'Lee' comes 'Ann Lee', which is also sent as the company if none was entered.
    const name = `${this.regFirstName} ${this.regLastName}`;
    return {
      email: this.regEmailAddress,
      password: this.regUserPassword,
      company: this.regCompanyName || name,
      name,
      first_name: this.regFirstName,
      last_name: this.regLastName,
      mailing_list: this.regMailingList ? 1 : 0,
      num_of_bt_tools: this.regNumTools ?? '',
      techs_in_company: this.regNumTechs ?? '',
      use_velnor: this.regUseVelnor === 'yes',
      tools_reimbursed: this.regToolsReimbursed === 'yes',
    };
  }
}
