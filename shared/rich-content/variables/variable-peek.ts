import type { PeekRecord } from '@quendal/design-system/peek/record/record'
import { type VariableTokenState, variableDisplayLabel } from './token-state'
import { VARIABLE_GLYPHS } from './variable-chip'

const STATUS = { unbound: 'Variable', literal: 'Sent as written', section: 'Conditional section' } as const

function leadOf({ state, section }: VariableTokenState, title: string): string | undefined {
  if (state === 'literal') return 'Not a variable name, so the model sees it exactly as written.'
  if (state === 'unbound') return undefined
  return `The text inside is kept only when ${title} ${section === 'inverse' ? 'is empty' : 'has a value'}.`
}

/** What the card under a variable says of it. */
export function variablePeekRecord(token: string, state: VariableTokenState): PeekRecord {
  const title = variableDisplayLabel(state.name)
  const lead = leadOf(state, title)
  return {
    kind: 'Variable',
    id: state.name,
    title,
    subtitle: STATUS[state.state],
    ...(state.state !== 'literal' && {
      badge: { text: 'Text', tone: 'primary', glyph: VARIABLE_GLYPHS[state.state] },
    }),
    body: [...(lead ? [{ fact: lead, wrap: true }] : []), { section: 'Token', code: { text: token } }],
    copyData: false,
  }
}
