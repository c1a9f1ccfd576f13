import { Subject, type Subscription } from 'rxjs';
import type { Fix, PositionSource } from '../../platform/position/position';
import type { GlobalVars } from '../global-vars/global-vars';

export interface PlainPosition {
  latitude: number;
  longitude: number;
  accuracy: number;
}

/** One fix in a project's log. */
export interface LocationLogEntry {
  coords: Omit<Fix, 'time'>;
  /** Milliseconds since 1970. */
  timestamp: number;
}

const WATCH_TIME = 60_000;

/** Where the phone was last found, for the cloud's list of sites nearby. Empty when it was not. */
export interface LastPosition {
  latitude?: number;
  longitude?: number;
}

export interface LocationNeeds {
  position: PositionSource;
  vars: Pick<GlobalVars, 'projects' | 'activeProject' | 'storeProjectStructure'> & LastPosition;
  /** Answered when the phone does not know where it is. */
  fallback: PlainPosition;
}

/** Follows the phone for a while, tells the maps, and notes the way in the active project while a job is worked on. */
export class LocationProvider {
  readonly locationObservable = new Subject<Fix>();
  logging = false;
  watching = false;
  private watch?: Subscription;
  private stopTimer?: ReturnType<typeof setTimeout>;

  constructor(private readonly needs: LocationNeeds) {
    this.logOfActiveProject();
  }

  /** Each call starts the time anew. */
  watchLocation(milliseconds = WATCH_TIME): void {
    clearTimeout(this.stopTimer);
    this.stopTimer = setTimeout(() => {
      this.stopWatchingLocation();
      this.stopLoggingLocation();
    }, milliseconds || WATCH_TIME);
    if (this.watching) return;
    this.watching = true;
    this.watch = this.needs.position.watch().subscribe((fix) => {
      this.locationObservable.next(fix);
      if (this.logging) this.log(fix);
    });
  }

  stopWatchingLocation(): void {
    this.watching = false;
    this.watch?.unsubscribe();
    this.watch = undefined;
  }

  logLocation(): void {
    const running = this.logging;
    this.logging = true;
    this.watchLocation();
    if (running) void this.needs.vars.storeProjectStructure();
  }

  stopLoggingLocation(): void {
    if (!this.logging) return;
    this.logging = false;
    clearTimeout(this.stopTimer);
    this.stopWatchingLocation();
    void this.needs.vars.storeProjectStructure();
  }

  /** Without a fix the answer is only a place to begin a map or a search with, and not `found`. Never fails. */
  async getCurrentLocation(limitMs?: number): Promise<PlainPosition & { found: boolean }> {
    const fix = await this.findPhone(limitMs);
    return { ...(fix ?? this.needs.fallback), found: !!fix };
  }

  /** Undefined without a fix. */
  async findPhone(limitMs?: number): Promise<PlainPosition | undefined> {
    const { position, vars } = this.needs;
    try {
      const { latitude, longitude, accuracy } = await position.once(limitMs);
      Object.assign(vars, { latitude, longitude } satisfies LastPosition);
      return { latitude, longitude, accuracy };
    } catch {
      vars.latitude = vars.longitude = undefined;
      return undefined;
    }
  }

  private log({ time, ...coords }: Fix): void {
    this.logOfActiveProject()?.push({ coords, timestamp: time });
  }

  private logOfActiveProject(): LocationLogEntry[] | undefined {
    const { projects, activeProject } = this.needs.vars;
    const project = projects[activeProject ?? ''];
    if (!project) return undefined;
    if (!Array.isArray(project.geolocation_log)) project.geolocation_log = [];
    return project.geolocation_log as LocationLogEntry[];
  }
}
