import { BehaviorSubject, type Observable } from 'rxjs';

export type ThemeName = 'zv-theme' | 'sarnell-theme';

/** Carries the name of the active colour theme. */
export class SettingsProvider {
  private readonly theme = new BehaviorSubject<ThemeName>('zv-theme');

  setActiveTheme(name: ThemeName): void {
    this.theme.next(name);
  }

  getActiveTheme(): Observable<ThemeName> {
    return this.theme;
  }
}
