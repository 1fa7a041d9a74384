import { type AppletLayout, LAYOUT_ACCENTS, LAYOUT_KINDS, type LayoutOptions } from '@quendal/applets/contract'
import { filledOr, oneOf, recordOf, textsOf } from '@quendal/data/stored-values'
import { isRecord } from '@quendal/kit/unknown-value'

const TEXTS = ['title', 'intro', 'placeholder', 'submitLabel', 'runLabel'] as const
const SWITCHES = ['hideTitle', 'followUp', 'messageBox', 'showInputs', 'autoRun', 'compact'] as const
const RESPONSES = ['stream', 'window'] as const

const wordsOr = (value: unknown) => (filledOr(value, '').trim() ? filledOr(value, undefined) : undefined)

function gateOf(value: unknown): LayoutOptions['gate'] {
  const { message: sentMessage, continueLabel: sentLabel } = recordOf(value)
  const [message, continueLabel] = [wordsOr(sentMessage), wordsOr(sentLabel)]
  return message === undefined ? undefined : { message, ...(continueLabel !== undefined && { continueLabel }) }
}

function optionsOf(value: unknown): LayoutOptions | undefined {
  const stored = recordOf(value)
  const suggestions = textsOf(stored.suggestions).filter((text) => text.trim())
  const read = {
    ...Object.fromEntries(TEXTS.map((name) => [name, wordsOr(stored[name])])),
    ...Object.fromEntries(SWITCHES.map((name) => [name, oneOf([true, false], stored[name])])),
    response: oneOf(RESPONSES, stored.response),
    accent: oneOf(LAYOUT_ACCENTS, stored.accent),
    suggestions: suggestions.length > 0 ? suggestions : undefined,
    gate: gateOf(stored.gate),
  }
  const kept = Object.entries(read).filter(([, option]) => option !== undefined)
  return kept.length > 0 ? Object.fromEntries(kept) : undefined
}

/** `foreign` is a kind that this version of the application cannot draw. Nothing for what names no kind at all. */
export function readLayoutConfig(value: unknown): AppletLayout | { readonly foreign: string } | undefined {
  const named = isRecord(value) ? filledOr(value.kind, '') : ''
  if (!isRecord(value) || !named) return undefined
  const kind = oneOf(LAYOUT_KINDS, named)
  if (!kind) return { foreign: named }
  const options = optionsOf(value.options)
  return { kind, job: filledOr(value.job, 'main'), ...(options && { options }) }
}
