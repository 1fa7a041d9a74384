import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useInsidePopover } from '@quendal/design-system/layers'
import { sharedContext } from '@quendal/kit/shared-context'
import { defaultFilter, Command as Primitive } from 'cmdk'
import { type ComponentProps, useContext, useState } from 'react'
import { TakenTextsContext, textOfValue } from './row-identity'

type Look = 'picker' | 'panel'

const LookContext = sharedContext<Look>('@quendal/design-system/command-look', 'panel')

export const useIsPicker = (): boolean => useContext(LookContext) === 'picker'

export interface CommandProps extends Omit<ComponentProps<typeof Primitive>, 'value'> {
  /** The text of the highlighted row, for a caller that holds the highlight. */
  value?: string | number
  /** By default a picker inside a popover, and a panel anywhere else. */
  look?: Look
}

/** A searchable list of commands. */
export function Command({
  look: givenLook,
  filter = defaultFilter,
  value,
  onValueChange,
  className,
  ...props
}: CommandProps) {
  const insidePopover = useInsidePopover()
  const look = givenLook ?? (insidePopover ? 'picker' : 'panel')
  const [takenTexts] = useState(() => new Set<string>())
  // A caller that holds the highlight knows only its text; which of the twins it was is remembered here.
  const [highlighted, setHighlighted] = useState('')
  const heldText = value?.toString().trim()
  return (
    <LookContext value={look}>
      <TakenTextsContext value={takenTexts}>
        <Primitive
          data-orvek-picker-list={flag(look === 'picker')}
          className={cn(
            'flex size-full min-w-0 flex-col overflow-hidden rounded-[inherit] bg-popover text-popover-foreground outline-none',
            className,
          )}
          filter={(rowValue, search, keywords) => filter(textOfValue(rowValue), search, keywords)}
          value={heldText === textOfValue(highlighted) ? highlighted : heldText}
          onValueChange={(rowValue) => {
            setHighlighted(rowValue)
            onValueChange?.(textOfValue(rowValue))
          }}
          {...props}
        />
      </TakenTextsContext>
    </LookContext>
  )
}
