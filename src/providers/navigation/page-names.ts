/** Every page by the name it is opened with. Only `app/` knows which class bears a name. */
export const PAGE_NAMES = [
  // start
  'ZVPage',
  'TabsPage',
  'LoginPage',
  'RegisterPage',
  'ZVDisclaimerPage',
  'VOZWelcomePage',
  'VOZUpdatePage',
  'AboutPage',
  // home
  'VOZPage',
  'VOZSettingsPage',
  'ActiveModePage',
  'LumetraStreamPage',
  // home/other-roots
  'HomePage',
  'ElectricalPage',
  'DezoradPage',
  // measure/overview
  'VOZModal',
  'VozModalSubpageDiagnosticsPage',
  'VozModalSubpagePerformanceCalculationsPage',
  'VozModalSubpageWeatherConditionsPage',
  'VozModalSubpageResultsPage',
  // measure/cooling
  'VozModalSubpageIndoorMeasurementsPage',
  'VozModalSubpageOutdoorMeasurementsPage',
  'VozModalSubpageElectricalMeasurementsPage',
  // measure/furnace
  'VozModalSubpageTemperaturePressurePage',
  'VozModalSubpageCombustionPage',
  'VozModalSubpageClockMeterPage',
  // measure/ducts
  'VozModalSubpageDuctTestPage',
  'VozModalSubpageDuctLeakagePage',
  // measure/system-info
  'VozModalSubpageSystemInformationPage',
  'VozModalSubpageModelAndSerialsPage',
  // pickers/refrigerant
  'VozModalSubpageRefrigerantsPage',
  'EquipmentRefrigerantsPage',
  // pickers/airflow
  'VozModalSubpageNominalAirflowPage',
  'EquipmentNominalAirflowPage',
  // pickers/metering-device
  'VozModalSubpageMeteringDevicePage',
  'EquipmentMeteringDevicePage',
  // pickers/efficiency
  'VozModalSubpageEfficiencyPage',
  'EquipmentEfficiencyPage',
  // equipment
  'EquipmentPage',
  'EquipmentSelectPage',
  'EquipmentModelsSerialsPage',
  'EquipmentSystemProfileModal',
  'EquipmentInstallModal',
  'BeltSizeCalculatorModal',
  'EquipmentElectricModal',
  'EquipmentCurrentModal',
  'EquipmentTitle24Modal',
  // sites
  'CustomerPage',
  'SiteSelectPage',
  'SitesListPage',
  'InfoPage',
  'SiteCustomerModal',
  'SiteBuildModal',
  'SiteUtilityModal',
  // project
  'TestModesPage',
  'SpecialTests',
  'SpecialTestsProjectInfoPage',
  'SpecialTestsEquipmentPage',
  // project/tasks
  'TasksPage',
  'TuneUpPage',
  'CorrectiveActionPage',
  'QuickTestsPage',
  'EvacuatePage',
  'TestMeasurementsPage',
  // project/partner
  'SarnellPage',
  // project/sign-off
  'PhotoDocumentationPage',
  'ReviewPage',
  'CustomerReviewPage',
  'SignaturePage',
  // results
  'ProjectsPage',
  'ProjectPage',
  'VOZTestPage',
  'TestPage',
  'PDFOptionsPage',
  'NotesPage',
  'RecordsPage',
  // toolbox
  'DevicesPage',
  'NewDevicePage',
  'BtScanModalPage',
  'ProbeManagerPage',
  'DezoradDisclaimerPage',
  // education
  'EducationPage',
  'MapHelpPage',
  'ResourcesPage',
  'ResourcesViewPage',
  'HelpSubPage',
  'CalculatorPage',
  'VideoPage',
  'PostsPage',
  // education/articles
  'VerificationCorrectVoltagePage',
  'TestingThermocoupleHVACSchoolPage',
  'SafetyPrecautionsPage',
  'FlameSensingHVACSchoolPage',
  'CapacitorInformationPage',
  'BenefitsACHardStartsPage',
  // older-records
  'ModesPage',
  'SitesPage',
  'ProjectSelectPage',
  'RecordPage',
  'DezoradTestPage',
] as const;

/**
 * The union of the strings listed above: indexing the tuple's type with number gives the type of
 * its elements. It rests on "as const"; without that the elements would widen to string, and a
 * misspelt name given to Navigation would compile. As it is, 'HomePage' is accepted and 'Homepage'
 * is an error. A new page needs its name in the list before anything can open it, and taking a
 * name out makes each typed use of it fail to compile. The order and the groups have no effect on
 * the type. It does not exist at run time, so a plain string has to be compared with PAGE_NAMES
 * itself.
 */
export type PageName = (typeof PAGE_NAMES)[number];
