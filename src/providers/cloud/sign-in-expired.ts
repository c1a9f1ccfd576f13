import { WebError } from '../../platform/web-client';

export const isUnauthorised = (error: unknown): error is WebError => error instanceof WebError && error.status === 401;

/**
 * The cloud no longer takes the stored token, of which the user has been told, or somebody has signed out or in since
 * the work began. Where this is caught, the user is told of no other error.
 */
export class SignInExpired extends WebError {
  override name = 'SignInExpired';
}
