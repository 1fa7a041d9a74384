// The cards of a group, of which the person picks one.
import { flag } from '@quendal/design-system/attributes'
import { textPx, watchDeckLayout } from '@quendal/design-system/deck-card/fitting'
import { enterCard } from '@quendal/design-system/deck-hand'
import type { SequenceStep } from '@quendal/design-system/deck-rules/steps'
import type { DeckLabels } from '@quendal/design-system/deck-rules/texts'
import { type RefObject, useLayoutEffect, useRef } from 'react'
import type { EnterFrom } from './props'

interface OptionsListProps {
  step: Extract<SequenceStep, { kind: 'pick' }>
  chosen?: string
  label: string
  labels: DeckLabels
  layerRef: RefObject<HTMLDivElement | null>
  enterFrom: EnterFrom
  onPick(group: string, itemId: string): void
}

/** The largest size at which every option's text fits its box. */
function fitOptions(layer: HTMLElement, list: HTMLElement): void {
  // Queried afresh on each run, so a refit after the number of items changes measures the buttons
  // that are there now.
  const options = [...list.querySelectorAll<HTMLElement>('.orvek-sd-option')]
  // Reading these sizes forces a layout, so each call measures the font size set just before it.
  // The spare pixel absorbs rounding between scroll and client sizes.
  const fits = () =>
    options.every(
      (option) => option.scrollHeight <= option.clientHeight + 1 && option.scrollWidth <= option.clientWidth + 1,
    ) && list.scrollHeight <= layer.clientHeight + 1
  // The lower bound is taken as given and never measured: if no size fits, the text ends there and
  // the overflow mark below tells of it.
  let [low, high] = [textPx(16), textPx(window.innerWidth >= 1024 ? 64 : 40)]
  // Nine halvings leave 1/512 of the starting range, and `low` moves only to sizes that fitted.
  for (let half = 0; half < 9; half++) {
    const size = (low + high) / 2
    list.style.fontSize = `${size}px`
    if (fits()) low = size
    else high = size
  }
  // The last size tried may have been one that did not fit, so the size is set once more from
  // `low`, rounded down.
  list.style.fontSize = `${Math.floor(low)}px`
  layer.toggleAttribute('data-sd-overflow', list.offsetHeight > layer.clientHeight + 1)
}

export function OptionsList({ step, chosen, label, labels, layerRef, enterFrom, onPick }: OptionsListProps) {
  const layer = useRef<HTMLDivElement>(null)
  const list = useRef<HTMLDivElement>(null)
  // Keeps the value of the first render, so a later change of the prop does not play the entrance
  // again.
  const from = useRef(enterFrom)
  useLayoutEffect(() => {
    layerRef.current = layer.current
    if (from.current !== 'stay') enterCard(layer.current, from.current)
  }, [layerRef])
  // biome-ignore lint/correctness/useExhaustiveDependencies: another number of options fits anew.
  useLayoutEffect(() => {
    const [outer, inner] = [layer.current, list.current]
    // What the watcher returns becomes the effect's cleanup, which runs before a refit for another
    // number of items and on unmount.
    return outer && inner ? watchDeckLayout(outer, () => fitOptions(outer, inner)) : undefined
  }, [step.items.length])
  return (
    <div ref={layer} className="orvek-sd-layer" tabIndex={-1}>
      <div ref={list} className="orvek-sd-options" role="radiogroup" aria-label={label}>
        {step.items.map((item) => {
          // Without the check for undefined, an item with neither a suggestion nor a right answer
          // would compare undefined with undefined and be marked as suggested.
          const isSuggested = item.suggested !== undefined && item.suggested === item.answers.right?.id
          return (
            // biome-ignore lint/a11y/useSemanticElements: a press picks and goes on, which a radio input would not.
            <button
              key={item.id}
              type="button"
              role="radio"
              className="orvek-sd-option"
              aria-checked={item.id === chosen}
              data-chosen={flag(item.id === chosen)}
              data-suggested={flag(isSuggested)}
              onClick={() => onPick(step.group, item.id)}
            >
              {isSuggested && <span className="orvek-sd-label">{labels.suggestion}</span>}
              {item.text}
            </button>
          )
        })}
      </div>
    </div>
  )
}
