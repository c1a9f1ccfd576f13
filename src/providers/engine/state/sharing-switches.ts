/**
 * Whether readings come through a maker's app or a code on the instrument's screen: the key under which that is stored,
 * and the engine's flag for it. Each start reads them back.
 */
export const SHARING_KEYS = {
  tool_activated_bacharach: 'bacharachActive',
  tool_activated_testo: 'testoActive',
  tool_activated_testo_557: 'testoActive557',
  tool_activated_testo_420: 'testoActive420',
  tool_activated_testo_770: 'testoActive770',
  tool_activated_testo_combustion: 'testoActiveCombustion',
} as const;

export type SharingKey = keyof typeof SHARING_KEYS;
export type SharingFlag = (typeof SHARING_KEYS)[SharingKey];
export type SharingSwitches = Record<SharingFlag, boolean>;
