/*
 * Gives each article a page component with its own selector. The classes differ in the article
 * they hold and share one template, which hands that article to ArticlePage for the header, the
 * text and the links.
 */
import { Component } from '@angular/core';
import { ArticlePage } from './article-page';
import { CAPACITORS } from './capacitor-information';
import { FLAME_SENSING } from './flame-sensing';
import { HARD_STARTS } from './hard-starts';
import { SAFETY } from './safety-precautions';
import { THERMOCOUPLE } from './testing-thermocouple';
import { CORRECT_VOLTAGE } from './verification-correct-voltage';

/**
 * Each component below must hold its text in a field named article, because this string reads that
 * name. Renaming the field in one class alone breaks its template.
 */
const template = `<zv-article-page [article]="article" />`;

@Component({ selector: 'page-correct-voltage', imports: [ArticlePage], template })
export class VerificationCorrectVoltagePage {
  /**
   * Protected is enough for the template to read it; with private, the Angular compiler would
   * refuse the template.
   */
  protected readonly article = CORRECT_VOLTAGE;
}

@Component({ selector: 'page-testing-thermocouple', imports: [ArticlePage], template })
export class TestingThermocoupleHVACSchoolPage {
  protected readonly article = THERMOCOUPLE;
}

@Component({ selector: 'page-safety-precautions', imports: [ArticlePage], template })
export class SafetyPrecautionsPage {
  protected readonly article = SAFETY;
}

@Component({ selector: 'page-flame-sensing', imports: [ArticlePage], template })
export class FlameSensingHVACSchoolPage {
  protected readonly article = FLAME_SENSING;
}

@Component({ selector: 'page-capacitor-information', imports: [ArticlePage], template })
export class CapacitorInformationPage {
  protected readonly article = CAPACITORS;
}

@Component({ selector: 'page-hard-starts', imports: [ArticlePage], template })
export class BenefitsACHardStartsPage {
  protected readonly article = HARD_STARTS;
}
