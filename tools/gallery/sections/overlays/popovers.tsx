/*
 * Shows popovers by side, width and sizing, hints that appear until they are learned, info hints,
 * and a cascade of panels beside a list. The plain popovers leave their open state to the
 * component, whereas the cascade rows take it from a shared parent. The first-use hints get a
 * small store held in React state, so what has been learned lasts only as long as the section is
 * mounted.
 */
import { Button } from '@quendal/design-system/control-button'
import { FirstUseHint, FirstUseHintLine, FirstUseHintProvider, InfoHint } from '@quendal/design-system/hints'
import { MenuLookItem, MenuLookPanel } from '@quendal/design-system/menu-look'
import {
  POPOVER_WIDTH_CLASS,
  Popover,
  PopoverCascade,
  PopoverContent,
  type PopoverContentProps,
  PopoverTrigger,
  usePopoverCascadeItem,
} from '@quendal/design-system/popover'
import { useState } from 'react'
import { Example } from '../../example'
import { numbersTo, ProjectForm, SIDES } from '../../overlay-samples'
import { useSwitches } from '../../switches'

export const title = 'Popovers and hints'

/**
 * The props are spread after aria-label, so a caller can replace the name, but the form is always
 * the body.
 */
function ProjectPopover({ label, ...props }: PopoverContentProps & { label: string }) {
  return (
    <Popover>
      <PopoverTrigger asChild>
        <Button>{label}</Button>
      </PopoverTrigger>
      <PopoverContent aria-label="Project" {...props}>
        <ProjectForm />
      </PopoverContent>
    </Popover>
  )
}

/**
 * Has to be rendered inside PopoverCascade, as below, since its state comes from the hook and not
 * from the row itself.
 */
function CascadeRow({ label }: { label: string }) {
  // The two sets of props belong to different elements: rowProps go on the row that acts as
  // trigger, panelProps on the content beside it. Leaving out either would cut that half off from
  // the cascade.
  const { open, setOpen, rowProps, panelProps } = usePopoverCascadeItem()
  return (
    <Popover open={open} onOpenChange={setOpen}>
      <PopoverTrigger asChild>
        <MenuLookItem label={label} {...rowProps} />
      </PopoverTrigger>
      <PopoverContent side="right" align="start" sideOffset={10} aria-label={label} {...panelProps}>
        Filter by {label.toLowerCase()}.
      </PopoverContent>
    </Popover>
  )
}

function FirstUse() {
  // Starting with “share” means that this hint counts as learned at first, while “drag” does not.
  // The button empties the list, so both count as new, and learning “share” again turns the empty
  // list into one with that single id. Each change makes a new array, because React skips a render
  // when it gets the same one back.
  const [learned, setLearned] = useState(['share'])
  return (
    <FirstUseHintProvider store={{ learned, ready: true, learn: (id) => setLearned([...learned, id]) }}>
      <Button onClick={() => setLearned([])}>Show the tips</Button>
      <FirstUseHint
        id="share"
        title="Share this project"
        detail="Invite people by their e-mail address."
        side="bottom"
        align="start"
      >
        <Button>Share</Button>
      </FirstUseHint>
      <FirstUseHintLine id="drag" title="Drag rows to reorder them" />
    </FirstUseHintProvider>
  )
}

/**
 * Widths come from the keys of the design system's table, so a new width appears by itself; the
 * sizings are written by hand. The info hints repeat each side once, or 125 times with the switch
 * on, and their key joins side and number, as in “bottom1”, because a side alone would repeat.
 */
export default function Popovers() {
  const { many } = useSwitches()
  return (
    <>
      <Example title="Popovers">
        {SIDES.map((side) => (
          <ProjectPopover key={side} label={`Side ${side}`} side={side} />
        ))}
        {Object.keys(POPOVER_WIDTH_CLASS).map((width) => (
          <ProjectPopover key={width} label={`Width ${width}`} width={width} />
        ))}
        {['fit', 'content', 'picker'].map((sizing) => (
          <ProjectPopover key={sizing} label={`Sizing ${sizing}`} sizing={sizing} />
        ))}
        <ProjectPopover label="Glass" surface="glass" />
      </Example>
      <Example title="First-use hints">
        <FirstUse />
      </Example>
      <Example title="Info hints" className="gap-x-6">
        {numbersTo(many ? 125 : 1).flatMap((number) =>
          SIDES.map((side) => (
            <span key={side + number}>
              Open invoices <InfoHint side={side} text="Sent and not yet paid, including those that are overdue." />
            </span>
          )),
        )}
      </Example>
      <Example title="Cascade" note="Resting the mouse on a row opens its panel.">
        <PopoverCascade>
          <MenuLookPanel roving aria-label="Filters">
            {['Owner', 'Status', 'Due date'].map((label) => (
              <CascadeRow key={label} label={label} />
            ))}
          </MenuLookPanel>
        </PopoverCascade>
      </Example>
    </>
  )
}
