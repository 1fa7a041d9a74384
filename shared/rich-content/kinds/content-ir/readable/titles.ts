import { capitalize } from '@quendal/kit/capitalize'
import { humanizeLabel } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { parseDirectiveKind } from '../directives/grammar'
import { directiveHeading } from '../directives/items'

export const TITLE_FIELDS = ['title', 'name', 'label', 'heading', 'subject', 'customer'] as const

export function titleOf(value: unknown, explicit?: string | null, preferredField?: string): string | null {
  if (explicit?.trim()) return explicit.trim()
  if (!isRecord(value)) return null
  const preferred = ownValue(value, preferredField)
  if (typeof preferred === 'boolean' || isFiniteNumber(preferred)) return `${preferred}`
  const texts = [preferred, ...TITLE_FIELDS.map((field) => ownValue(value, field))]
  return texts.map((text) => (typeof text === 'string' ? text.trim() : '')).find(Boolean) ?? null
}

/** A kind's slug in words, as the heading of its card has them: "directive_v1_create_task" reads "Create Task". */
export function kindWords(kind: string): string {
  const directive = parseDirectiveKind(kind)
  return directive ? directiveHeading(directive.directiveClass, directive.noun, () => null).title : humanizeLabel(kind)
}

export const kindLabel = (kind: string): string => kindWords(kind) || 'Artifact'

/** A field's key in words. It knows no acronyms, as the labels in forms do, since readable texts are stored. */
export function fieldLabel(key: string): string {
  const words = key
    .replace(/([a-z\d])([A-Z])/g, '$1 $2')
    .replace(/[_-]+/g, ' ')
    .trim()
  return capitalize(words.toLowerCase()) || key
}

/** The pieces that hold something, as blocks of one markdown text. */
export const joinNonEmpty = (pieces: readonly unknown[]): string =>
  pieces
    .map((piece) => (typeof piece === 'string' ? piece.trim() : ''))
    .filter(Boolean)
    .join('\n\n')
