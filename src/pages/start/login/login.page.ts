/*
 * Takes an e-mail address and a password, checks their form and leaves the login itself to
 * `AuthProvider`. `invalidEmail` links the field to the login: `validate` sets it, and `login`
 * refuses to go on unless it is false. From here the user can also reach the password reset in the
 * browser and the registration page.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { finishEntry } from '../../../components/entries/finish-entry';
import { BROWSER } from '../../../platform/tokens';
import { AuthProvider } from '../../../providers/cloud/auth';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
import { validateEmail } from './valid-email';

@Component({
  selector: 'page-login',
  imports: [FormsModule, IonButton, IonContent],
  templateUrl: './login.page.html',
  styleUrls: ['./account.css', './login.page.css'],
})
export class LoginPage {
  private readonly auth = inject(AuthProvider);
  private readonly dialogs = inject(Dialogs);
  private readonly navigation = inject(Navigation);
  private readonly browser = inject(BROWSER);
  private readonly vars = inject(GlobalVars);

  loginEmailAddress = '';
  loginUserPassword = '';
  /** Unset until the e-mail field has been left. */
  invalidEmail?: boolean;
  /**
   * Registration accepts passwords from the same length. If this number alone were raised, users
   * with shorter ones could no longer log in.
   */
  readonly userPasswordConst = 6;

  validate(): void {
    this.invalidEmail = !validateEmail(this.loginEmailAddress);
  }

  async login(): Promise<void> {
    // Comes before the fields are read, so that whatever it still changes in them counts.
    finishEntry();
    const { loginEmailAddress: email, loginUserPassword: password } = this;
    // Checked here, too: if the phone has filled in the field, it was never left, or only while it was empty.
    if (email) this.validate();
    // Also holds for an address that was left empty, since `validate` calls an empty text invalid.
    if (this.invalidEmail)
      return this.showBasicAlert(
        'Invalid Email Address',
        'The email address entered is invalid.<br>Please enter a valid email address',
      );
    // Catches an address that is empty but was never checked, and a short password: five
    // characters are refused, six pass.
    if (!email || this.invalidEmail === undefined || password.length < this.userPasswordConst)
      return this.showBasicAlert(
        'Invalid Password',
        'Please make sure you have entered a valid email address and password.',
      );
    await this.auth.login({ email, password });
  }

  async forgotPW(): Promise<void> {
    // Put together at the tap, so it follows the cloud URL that is set at that moment.
    await this.browser.inside(`${this.vars.cloudURL}/password/reset`);
  }

  async createAccount(): Promise<void> {
    await this.navigation.push('RegisterPage');
  }

  private showBasicAlert(title: string, subtitle: string): Promise<void> {
    return this.dialogs.tell(title, subtitle, 'OK');
  }
}
