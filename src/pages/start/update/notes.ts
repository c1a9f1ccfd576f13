/** A page of the tool shop, below the shop's own address. */
export const shopPage = (path: string): string => `${path}?Affid=32`;

/**
 * Plain lines of text, which VOZUpdatePage hands on unchanged and in this order.
 */
export const FEATURES = [
  'Integration with Service Titan',
  'Integration with Zevar Predict',
  'Stream live data to the office with ZV Lumetra',
  'Photo documentation in projects',
  'Customizable, branded reports',
  'Your company logo on the report',
  'Quick Tests in projects',
];

/**
 * Each page is a path with its query and no host: '/Nerava-Evacuation-Kits' becomes
 * '/Nerava-Evacuation-Kits?Affid=32'. VOZUpdatePage.viewWebsite puts the shop's address in front,
 * so a full address must not stand here.
 */
export const PRODUCTS = [
  {
    title: 'Orvantec Nerava Evacuation Kits',
    picture: 'assets/img/nerava-kit.png',
    text: 'Evacuate in minutes not hours! Engineered for Vacuum, Nerava Hoses make the impossible possible.',
    page: shopPage('/Nerava-Evacuation-Kits'),
  },
  {
    title: 'Dezorad iDVM550 Wireless Power Clamp Meter',
    picture: 'assets/img/idvm-550-lg.png',
    text: 'The power of the iDVM550 is in the Power measurements. Do you know the electrical health of your A/C System?',
    page: shopPage('/Dezorad-iDVM-550-Wireless-Power-Clamp-Meter'),
  },
];
