/*
 * Draws the loading placeholder of a kind, filled with what the unfinished value already says. The
 * envelope's kind picks the component, and loadingPropsOf takes texts and a count from whatever
 * has arrived.
 */
import type { IrEnvelope } from '@quendal/content-ir/envelope'
import { isFiniteNumber, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { StagedTurnHold } from '@quendal/rich-content/blocks/staged-reveal'
import { type KindLoadingProps, loadingPlaceholderForSlug, resolveLoadingSlugForKind } from '../../kinds/loading'

const filledText = (value: unknown, name: string) => textFieldOf(value, name) || undefined

/** What a value that still arrives says of itself. */
function loadingPropsOf(value: unknown): KindLoadingProps {
  const lists = isRecord(value) ? Object.values(value).filter(Array.isArray) : []
  const longest = Math.max(0, ...lists.map(({ length }) => length))
  // The value's own count wins, even a 0. Otherwise the longest list stands in: lists of 2 and 5
  // items give 5, and with no items the count is undefined.
  const count = isRecord(value) && isFiniteNumber(value.count) ? value.count : longest || undefined
  return {
    title: filledText(value, 'title'),
    description: filledText(value, 'description'),
    loadingMessage: filledText(value, 'loading_message'),
    loadingSubtext: filledText(value, 'loading_subtext'),
    icon: filledText(value, 'icon'),
    count,
  }
}

/** Holds the place of a value with the placeholder of its kind. */
export function KindLoader({ envelope: { root } }: { envelope: IrEnvelope }) {
  // The kind is an empty string until its name has arrived.
  const kind = root.kind || null
  const Placeholder = loadingPlaceholderForSlug(resolveLoadingSlugForKind(kind).slug)
  return (
    <>
      <StagedTurnHold />
      <Placeholder {...loadingPropsOf(root.value)} kind={kind} />
    </>
  )
}
