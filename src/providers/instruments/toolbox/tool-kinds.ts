import { HUB } from '../hub/velnor';
import { CALDRIX } from '../meters/analyzer/caldrix';
import { IDVM510, IDVM550 } from '../meters/clamp-meter/dezorad';
import { DG1000 } from '../meters/manometer/dg1000';
import { ZEPHLON_GAUGES } from '../meters/zephlon';
import type { SavedDevice } from '../connection/saved-device';
import type { ToolKind } from '../connection/tool-kind';

/** Every kind of tool that isn't a family of probes. */
export const TOOL_KINDS: readonly ToolKind[] = [IDVM510, IDVM550, CALDRIX, DG1000, HUB, ...ZEPHLON_GAUGES];

/** A hub's type becomes the model that it reports, whatever that is; only hubs report such information. */
export const toolKind = ({ type, device_info }: SavedDevice): ToolKind | undefined =>
  device_info ? HUB : TOOL_KINDS.find(({ types }) => types.includes(type ?? ''));
