import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { readLines, readSpans, type Article, type Block } from './article-text';

/** What the template asks for, whatever kind of block it is. */
interface Shown {
  lines?: ReturnType<typeof readLines>;
  section?: Extract<Block, { section: string }>;
  list?: { numbered: boolean; items: ReturnType<typeof readSpans>[] };
  picture?: Extract<Block, { picture: string }>;
  stage?: { thumbnail: string; spans: ReturnType<typeof readSpans> };
}

function show(block: Block): Shown {
  if (typeof block === 'string') return { lines: readLines(block) };
  if ('section' in block) return { section: block };
  if ('points' in block) return { list: { numbered: false, items: block.points.map(readSpans) } };
  if ('numbered' in block) return { list: { numbered: true, items: block.numbered.map(readSpans) } };
  if ('picture' in block) return { picture: block };
  return { stage: { thumbnail: block.thumbnail, spans: readSpans(block.text) } };
}

/** An article in a card of its own. Where the page's bar bears the title, the card leaves it out. */
@Component({
  selector: 'zv-article',
  imports: [NgTemplateOutlet],
  templateUrl: './article.html',
  styleUrl: './article.css',
  host: { class: 'zv-card' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ArticleCard {
  readonly article = input.required<Article>();
  readonly showTitle = input(false);
  /** The addresses of the links by name. */
  readonly links = input<Readonly<Record<string, string>>>({});
  /** The name of the link that was tapped. */
  readonly follow = output<string>();

  protected readonly blocks = computed(() => this.article().blocks.map(show));

  protected tap(event: Event, link: string): void {
    event.preventDefault();
    this.follow.emit(link);
  }

  /** An address as it is read: without its scheme and the last slash. */
  protected address(link: string): string {
    return (this.links()[link] ?? '').replace(/^https?:\/\//, '').replace(/\/$/, '');
  }
}
