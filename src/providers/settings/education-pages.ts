/** The pages of others that the Education tab leads to, by name; all with https. */
export type EducationPage =
  | 'ahri'
  | 'epa'
  | 'acca'
  | 'accaQuality'
  | 'accaManuals'
  | 'accaSoftware'
  | 'accaSpeedSheets'
  | 'accaCodes'
  | 'accaAnsi'
  | 'zevarPortal'
  | 'zevarSupport'
  | 'zevarIndoorGuide'
  | 'orvantec'
  | 'halvex'
  /** Whose articles the app shows. */
  | 'publisher'
  | 'universalThermocouple'
  | 'snapFitThermocouple';

export type EducationPages = Readonly<Record<EducationPage, string>>;
