/**
 * Holds the texts and pictures of two slide decks as plain data, without any behaviour.
 * VOZWelcomePage picks one deck by its type and hands it out through its slides getter. In both
 * decks the first slide carries goOn and the last one begin, so whoever adds a slide at either end
 * must move that field along with it.
 */
export interface Slide {
  heading: string;
  /**
   * Left out where the heading says enough, as in most steps of the fieldpiece deck.
   */
  lines?: string[];
  /** A picture of `assets/img/`. */
  picture?: string;
  /**
   * The opening slide of each deck has it above; below is used by the last welcome slide, which
   * has no picture. The last fieldpiece slide shows a picture instead and leaves this out.
   */
  logo?: 'above' | 'below';
  /**
   * Titled groups of paragraphs, used by the one slide that has neither lines nor a picture.
   */
  tips?: { title: string; texts: string[] }[];
  /** The first slide offers to go on, the last one to begin. */
  goOn?: string;
  /**
   * Left out rather than set to false on the slides before the last.
   */
  begin?: boolean;
}

/**
 * The Record type makes the compiler demand both decks and refuse a third until its name joins the
 * union. A new deck also needs its own branch in VOZWelcomePage, where a type other than
 * 'fieldpiece' falls back to the welcome deck.
 */
export const DECKS: Record<'welcome' | 'fieldpiece', Slide[]> = {
  welcome: [
    {
      logo: 'above',
      heading: 'Welcome to Zelvora HVAC!',
      lines: [
        'The app has been updated with new features, among them integration with Service Titan and with Zevar Predict.',
      ],
      picture: 'slide1.png',
      goOn: 'Take Tour',
    },
    {
      heading: 'Integration with Service Titan',
      lines: ['Pre-populate projects and attach ZV reports to your job.'],
      picture: 'slide3.png',
    },
    {
      heading: 'Integration with Zevar Predict',
      lines: ['Remote monitoring for preventative, smart maintenance.'],
      picture: 'slide4.png',
    },
    {
      heading: 'Stream Live Measurements to the Office with ZV Lumetra',
      lines: ['Share measurement data with anyone (ZV account required)!'],
      picture: 'slide5.png',
    },
    {
      heading: 'Photo Documentation',
      lines: ['Attach photos to your projects and print them on the ZV report.'],
      picture: 'slide6.png',
    },
    {
      heading: 'Customizable, Branded Reports',
      lines: ['Use your company logo, change the theme, and adjust what shows.'],
      picture: 'slide7.png',
    },
    { heading: 'Enjoy the New Features!', logo: 'below', begin: true },
  ],
  fieldpiece: [
    {
      logo: 'above',
      heading: 'Welcome to Zelvora HVAC!',
      lines: [
        'The app now supports Fieldpiece Job Link probes. It connects to them directly and streams their data into the app. ' +
          'Live data, trending, capacity calculations, estimated airflow and reporting all work with them.',
      ],
      picture: 'joblink-set.png',
      goOn: 'View Tutorial',
    },
    { heading: 'Tap the Toolbox icon on the home screen', picture: 'welcome-1.png' },
    { heading: 'Turn on at least one Fieldpiece Job Link Probe', picture: 'welcome-2.jpg' },
    {
      heading: 'Tap the Add New Tools button',
      lines: ['The system will find the Job Link probes and show a Save button'],
      picture: 'welcome-3.png',
    },
    { heading: 'Tap Save to add the tool kit to your toolbox', picture: 'welcome-4.png' },
    { heading: 'Tap Connect to start using the probes, tap Probe Manager to view probes', picture: 'welcome-5.png' },
    { heading: "Tap to map each probe to where it's installed on the system", picture: 'welcome-6.png' },
    {
      heading: 'Additional Tips',
      tips: [
        {
          title: 'Adding additional probes for outdoor air or discharge line temperature',
          texts: [
            'Powering on a third clamp probe will allow for the addition of discharge temperature',
            'Powering on a third hydrometer will allow for the addition of outdoor air temperature',
          ],
        },
        {
          title: 'Wireless probes for Velnor® / Tarnic™ Systems',
          texts: [
            'To use the clamp probes with such a system, connect to the Velnor hub and activate your Job Link probes. ' +
              'You can then put the wired probes away, and the app does the rest.',
          ],
        },
      ],
    },
    { heading: 'Enjoy using your Job Link Probes!', picture: 'joblink-set.png', begin: true },
  ],
};
