import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { focusedElement } from '@quendal/design-system/focus/focus-moves'
import { tabStopsIn } from '@quendal/design-system/focusable'
import { useInsidePopover } from '@quendal/design-system/layers'
import { foldAccents } from '@quendal/kit/fold-accents'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { isPointerStill } from '@quendal/kit/presses/still-pointer'
import { sharedContext } from '@quendal/kit/shared-context'
import { defaultFilter, Command as Primitive } from 'cmdk'
import { type ComponentProps, type MouseEvent, useContext, useRef, useState } from 'react'
import { HighlightWatchContext, useNextHighlight } from './next-highlight'
import { TakenTextsContext, textOfValue } from './row-identity'

/** The usual order of matches, whatever the accents. */
const accentlessFilter: typeof defaultFilter = (text, search, keywords) =>
  defaultFilter(foldAccents(text), foldAccents(search), keywords?.map(foldAccents))

type Look = 'picker' | 'panel'

const LookContext = sharedContext<Look>('@quendal/design-system/command-look', 'panel')

export const useIsPicker = (): boolean => useContext(LookContext) === 'picker'

export interface CommandProps extends Omit<ComponentProps<typeof Primitive>, 'value'> {
  /** The text of the highlighted row, for a caller that holds the highlight. */
  value?: string | number
  /** By default a picker inside a popover, and a panel anywhere else. */
  look?: Look
}

/** The keyboard stays in the search field when the list is pressed, unless the press is on a control of its own. */
function keepKeyboardInField(event: MouseEvent<HTMLElement>): void {
  const menu = event.currentTarget
  const pressed = event.target as Element
  const field = focusedElement()
  if (!field?.matches('[cmdk-input]') || !menu.contains(field) || !menu.contains(pressed)) return
  if (!tabStopsIn(menu).some((stop) => stop.contains(pressed))) event.preventDefault()
}

/** A searchable list of commands. */
export function Command({
  look: givenLook,
  filter = accentlessFilter,
  value,
  onValueChange,
  onMouseDown,
  className,
  ref,
  ...props
}: CommandProps) {
  const insidePopover = useInsidePopover()
  const look = givenLook ?? (insidePopover ? 'picker' : 'panel')
  const menu = useRef<HTMLDivElement>(null)
  const [takenTexts] = useState(() => new Set<string>())
  // A caller that holds the highlight knows only its text; which of the twins it was is remembered here.
  const [highlighted, setHighlighted] = useState('')
  const heldText = value?.toString().trim()

  function highlight(rowValue: string): void {
    setHighlighted(rowValue)
    onValueChange?.(textOfValue(rowValue))
  }
  const { watch, briefValue } = useNextHighlight(menu, heldText === undefined ? undefined : highlight)

  return (
    <LookContext value={look}>
      <TakenTextsContext value={takenTexts}>
        <HighlightWatchContext value={watch}>
          <Primitive
            ref={useMergedRefs(menu, ref)}
            data-orvek-picker-list={flag(look === 'picker')}
            className={cn(
              'flex size-full min-w-0 flex-col overflow-hidden rounded-[inherit] bg-popover text-popover-foreground outline-none',
              className,
            )}
            filter={(rowValue, search, keywords) => filter(textOfValue(rowValue), search, keywords)}
            value={heldText === undefined ? briefValue : heldText === textOfValue(highlighted) ? highlighted : heldText}
            onValueChange={highlight}
            onPointerMoveCapture={(event) => isPointerStill() && event.stopPropagation()}
            onMouseDown={(event) => {
              onMouseDown?.(event)
              keepKeyboardInField(event)
            }}
            {...props}
          />
        </HighlightWatchContext>
      </TakenTextsContext>
    </LookContext>
  )
}
