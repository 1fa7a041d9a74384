import { Button } from '@quendal/design-system/control-button'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { layerAround } from '@quendal/design-system/layers/layer-around'
import { useLayersOpenedAbove } from '@quendal/design-system/layers/layer-counts'
import { ChevronLeftGlyph, ChevronRightGlyph } from '@quendal/icons/glyphs'
import { isEditableElement } from '@quendal/kit/editable'
import { globalSlot } from '@quendal/kit/global-slot'
import { isImeKey } from '@quendal/kit/keys'
import { ownValue } from '@quendal/kit/own-value'
import { type RefObject, useEffect, useRef, useState } from 'react'
import type { PeekStep } from './record'

const STEP_OF_KEY = { ArrowLeft: -1, ArrowRight: 1 } as const

/** Where arrows mean something else, also when the key is not cancelled. */
const HAS_OWN_ARROWS =
  'input, textarea, select, [role="tablist"], [role="menu"], [role="listbox"], [role="slider"], [role="application"]'

/** The steppers of the page, the newest last. */
const steppers = globalSlot('quendal.design-system.peek-steppers', (): RefObject<HTMLElement | null>[] => [])

const canStep = ({ index, count }: PeekStep, by: number) => index + by >= 0 && index + by < count

/** Nor is a key free that was pressed in another layer, such as a window beside the card. */
function isFreeKey(event: KeyboardEvent, stepper: Element | null): boolean {
  const { target, defaultPrevented, metaKey, ctrlKey, altKey, shiftKey } = event
  if (defaultPrevented || metaKey || ctrlKey || altKey || shiftKey || isImeKey(event)) return false
  if (!(target instanceof Element)) return true
  return !isEditableElement(target) && !target.closest(HAS_OWN_ARROWS) && layerAround(target).contains(stepper)
}

function answeringStepper() {
  const holdsFocus = ({ current }: RefObject<HTMLElement | null>) =>
    current?.closest('[data-orvek-peek-window], [data-orvek-peek-host]')?.contains(document.activeElement) ||
    current?.closest('[data-orvek-peek-card]')?.contains(document.activeElement)
  return steppers.findLast(holdsFocus) ?? steppers.at(-1)
}

/** Steps to the record before and after, by its buttons or by the arrow keys anywhere in the page. */
export function PeekStepper(step: PeekStep) {
  const element = useRef<HTMLDivElement>(null)
  // A sheet or dialog counts itself one draw after its content, and must not be taken for a layer above.
  const [settled, setSettled] = useState(false)
  useEffect(() => setSettled(true), [])
  const latest = useLatestRef({ step, covered: useLayersOpenedAbove(settled) > 0 })

  useEffect(() => {
    function onKeyDown(event: KeyboardEvent) {
      const by = ownValue(STEP_OF_KEY, event.key)
      if (!by || !isFreeKey(event, element.current) || answeringStepper() !== element) return
      const { step, covered } = latest.current
      if (covered || element.current?.closest('[inert], [aria-hidden="true"]') || !canStep(step, by)) return
      event.preventDefault()
      step.onStep(by)
    }
    steppers.push(element)
    window.addEventListener('keydown', onKeyDown)
    return () => {
      steppers.splice(steppers.indexOf(element), 1)
      window.removeEventListener('keydown', onKeyDown)
    }
  }, [latest])

  const button = (by: -1 | 1, label: string, Glyph: typeof ChevronLeftGlyph) => (
    <Button
      variant="quiet"
      className="orvek-peek-door"
      aria-label={label}
      // Not `disabled`: the button that reaches the end would drop the keyboard.
      aria-disabled={!canStep(step, by) || undefined}
      icon={<Glyph />}
      onClick={(event) => {
        event.stopPropagation()
        step.onStep(by)
      }}
    />
  )
  return (
    <div ref={element} data-peek-stepper="" dir="ltr" className="flex items-center">
      {button(-1, 'Previous (←)', ChevronLeftGlyph)}
      <span className="orvek-peek-meta whitespace-nowrap px-0.5 tabular-nums">
        {step.index + 1} / {step.count}
      </span>
      {button(1, 'Next (→)', ChevronRightGlyph)}
    </div>
  )
}
