import type { PictureTools } from '../../platform/picture-tools/picture-tools';
import type { GlobalVars } from '../global-vars/global-vars';
import { ON_SITE } from '../global-vars/quick-tests/on-site';
import { isOfQuickTests } from '../global-vars/quick-tests/quick-tests';
import type { MapGlobalVars } from './map-global-vars';
import { PICTURE } from './static-map';

export interface SitePicturesNeeds {
  vars: GlobalVars;
  map: Pick<MapGlobalVars, 'getStaticImage' | 'placeOf'>;
  pictures: Pick<PictureTools, 'toJpeg'>;
}

/** A stored picture that was drawn before it had arrived: one colour in all places. */
const BLANK = ['A'.repeat(36), 'iiigAooooAKKKKACiiigAooooAKKKKACiiig'];
const BLANK_AT = 1046;
/** ms */
const PATIENCE = 10_000;

export const isBlank = (picture: string): boolean => BLANK.some((colour) => picture.startsWith(colour, BLANK_AT));

/** Also when one of the two stands as text. */
const same = (a?: number, b?: number): boolean => String(a ?? '') === String(b ?? '');

/** Pictures of where projects are, each kept in its project. */
export class SitePictures {
  constructor(private readonly needs: SitePicturesNeeds) {}

  /** Whether the project has a picture of the place where it is now, or where it was at an earlier visit. */
  isCurrent(projectKey: string, visit = projectKey): boolean {
    const { map, vars } = this.needs;
    const { mapImg, lastMapImgLatitude, lastMapImgLongitude } = vars.projects[projectKey] ?? {};
    if (!mapImg || isBlank(mapImg) || this.moves(visit)) return false;
    const { latitude, longitude } = map.placeOf(visit);
    return same(latitude, lastMapImgLatitude) && same(longitude, lastMapImgLongitude);
  }

  /** Whether anybody knows where a test of that time, ms, was taken. */
  knowsPlace(projectKey: string, taken = 0): boolean {
    return this.isPlaced(projectKey) || Date.now() - taken < ON_SITE;
  }

  /** Quick tests are taken wherever the phone is; the last picture may show another customer's house. */
  private moves(projectKey: string): boolean {
    return isOfQuickTests(projectKey) && !this.isPlaced(projectKey);
  }

  private isPlaced(projectKey: string): boolean {
    const { latitude, longitude } = this.needs.map.placeOf(projectKey);
    return !!latitude && !!longitude;
  }

  /** Makes a new picture and keeps it; without one the old stays. `address`: the picture's, if it is known. */
  async take(projectKey: string, address?: string, visit = projectKey): Promise<string | undefined> {
    const { map, vars } = this.needs;
    const project = vars.projects[projectKey];
    if (!project) return undefined;
    if (project.mapImg && (isBlank(project.mapImg) || this.moves(visit))) project.mapImg = '';
    const picture = await this.capture(address || (await map.getStaticImage(projectKey, visit)));
    if (!picture) return undefined;
    const { mapImgLatitude, mapImgLongitude } = project;
    Object.assign(project, {
      mapImg: picture,
      lastMapImgLatitude: mapImgLatitude,
      lastMapImgLongitude: mapImgLongitude,
    });
    void vars.storeProjectStructure();
    return picture;
  }

  private async capture(address: string): Promise<string | undefined> {
    if (!address) return undefined;
    const { width, height } = PICTURE;
    const late = new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE));
    try {
      return await Promise.race([this.needs.pictures.toJpeg(address, width, height), late]);
    } catch {
      // Its address holds a key, which no log may show.
      return undefined;
    }
  }
}
