import type { PeekRecord } from '@quendal/design-system/peek/record/record'
import { TriangleAlertGlyph } from '@quendal/icons/glyphs'

export const CONTACT_STATE_LABEL = { broken: 'Broken link', 'not-us': "Not this brand's" } as const

/** "not-us" belongs to somebody else. Only what is "ok" is offered as a link. */
export type ContactState = 'ok' | keyof typeof CONTACT_STATE_LABEL

const REASONS = {
  broken: 'This address no longer answers, so it is not offered as a link.',
  'not-us': 'Matched by name only — this is someone else, so it is not offered as a link.',
}

export function stateCallout(state: ContactState): PeekRecord['callout'] {
  if (state === 'ok') return undefined
  return { title: CONTACT_STATE_LABEL[state], glyph: TriangleAlertGlyph, text: REASONS[state] }
}
