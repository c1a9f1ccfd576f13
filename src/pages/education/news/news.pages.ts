/*
 * Two thin pages that hand a fixed article to the shared article page: the news of the chosen
 * site, and the videos.
 */
import { Component } from '@angular/core';
import { ArticlePage } from '../articles/article-page';
import { NEWS, VIDEOS, type Site } from './news';

/** News that ship with the app. */
@Component({
  selector: 'page-posts',
  imports: [ArticlePage],
  template: `<zv-article-page [article]="news[site]" />`,
})
export class PostsPage {
  protected readonly news = NEWS;
  /**
   * Used when the opener sets no site.
   */
  site: Site = 'zelvora';
}

@Component({
  selector: 'page-video',
  imports: [ArticlePage],
  template: `<zv-article-page [article]="article" />`,
})
export class VideoPage {
  protected readonly article = VIDEOS;
}
