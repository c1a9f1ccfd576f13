/*
 * Holds the help article of type 'faq'. Each question is a section, and the string right after it
 * is the answer, so the two have to be moved together.
 */
import type { Article } from '../../../../components/article/article-text';

/**
 * The links in the answers are names and not addresses. The help page resolves them: 'formulas'
 * opens the formulas, 'manual' the PDF, and 'nist' another help article. A new link here needs a
 * name that the page handles in one of these ways, and one that the test of the content knows.
 */
export const QUESTIONS: Article = {
  title: 'Frequently Asked Questions',
  blocks: [
    { section: 'Do I need a connection?' },
    'To sign in, to upload records, and for the weather and the maps. Everything else works without one. What waits to be uploaded stays on the phone.',
    { section: 'Why does a value show “--”?' },
    'A reading that it is calculated from is missing. Check on the Toolbox tab that the instrument is active, and in its probe manager that each probe is mapped.',
    { section: 'Why are my readings gone?' },
    'A change of the test mode clears them. Save a snapshot first: it stays under Results.',
    { section: 'When can I trust a reading?' },
    'When the system has run for at least 15 minutes and the readings stand still. Right after a start, superheat and subcooling tell nothing about the charge.',
    { section: 'Why is there an airflow, though I measured none?' },
    'The app estimates it from the temperature split. The estimate is good on a steady system with clean coils. A measured airflow always goes before it.',
    { section: 'How does the app calculate?' },
    'With the [formulas](formulas) of the trade. Each comes with an example that you can check by hand.',
    { section: 'Do I have to connect gauges?' },
    'Not for every visit. On a clean system with a correct profile, the [non-invasive test](nist) judges the charge by air and line temperatures.',
    { section: 'Where do I change the units?' },
    'Tap the gear at the top right of the Home tab. Stored results follow the new units.',
    { section: 'What stays when I sign out?' },
    'All records. Another user can sign in on the same phone and goes on with them.',
    { section: 'Where do I find more?' },
    'In the [User Manual](manual). It comes with the app and needs no connection.',
  ],
};
