/*
 * Draws the row of controls above a diff, with a summary of the changes at its end. It keeps no
 * state: the caller hands in the current view and the switches, and a press calls back to the
 * caller, who renders again with new values. The controls for numbers, wrapping, folding and steps
 * between changes are left out of the highlight view.
 */
import { cn } from '@quendal/design-system/cn'
import {
  Button,
  type ButtonProps,
  COLLAPSE_WHEN_NARROW,
  CONTROLS_CONTAINER_CLASS,
  SplitButton,
} from '@quendal/design-system/control-button'
import {
  BookOpenGlyph,
  ChevronDownGlyph,
  ChevronUpGlyph,
  Columns3Glyph,
  FoldVerticalGlyph,
  GitCompareArrowsGlyph,
  HashGlyph,
  Rows3Glyph,
  UnfoldVerticalGlyph,
  WrapTextGlyph,
} from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'
import { summarizeDiffStats } from '../engine/text-diff'
import type { TextDiff } from '../engine/types'

export type DiffViewMode = 'highlight' | 'split' | 'inline'
export type DiffDensity = 'comfortable' | 'compact'

/**
 * The order here is the order of the buttons. `as const` keeps each `view` a literal, so that it
 * can be passed to `onView` without a cast.
 */
const VIEWS = [
  {
    view: 'highlight',
    label: 'Highlight',
    title: 'Read the document with changes highlighted inline',
    Icon: BookOpenGlyph,
  },
  { view: 'split', label: 'Split', title: 'Side-by-side', Icon: Columns3Glyph },
  { view: 'inline', label: 'Inline', title: 'Unified inline', Icon: Rows3Glyph },
] as const

/**
 * A state together with the call that flips it. The toolbar hands `toggle` to a button detached
 * from its object, so an implementation must not rely on `this`.
 */
interface Switch {
  isOn: boolean
  toggle(): void
}

interface ToolbarProps {
  diff: TextDiff
  density: DiffDensity
  view: DiffViewMode
  onView(view: DiffViewMode): void
  /**
   * Both labels are printed in the order they come in. The toolbar does not exchange them when
   * `swap` is on.
   */
  leftLabel: string
  rightLabel: string
  swap: Switch
  numbers: Switch
  /** `isFixed` when whoever shows the view has decided it. */
  wrap: Switch & { isFixed: boolean }
  /**
   * On means that unchanged lines are collapsed, not that they are all shown.
   */
  folding: Switch
  /**
   * At 0 the step buttons are not drawn. Otherwise the number is also part of a button's name: 3
   * gives "Next change (3 total)".
   */
  changeCount: number
  /**
   * Gets -1 for the previous change and 1 for the next. The toolbar does not know which change is
   * current, so what happens at the first and the last one is up to the caller.
   */
  onStep(step: 1 | -1): void
  end: ReactNode
}

export function DiffToolbar(props: ToolbarProps) {
  const { diff, density, view, onView, leftLabel, rightLabel, swap, numbers, wrap, folding } = props
  // A compact toolbar has icons only, so `labelled` turns the word into an `aria-label` there. The
  // swap button sets its own `aria-label` after that spread, and is therefore called "Swap sides"
  // in both densities.
  const isCompact = density === 'compact'
  /** A button with a word beside its icon, as far as there is room. */
  const labelled = (label: string): ButtonProps =>
    isCompact ? { 'aria-label': label } : { ...COLLAPSE_WHEN_NARROW, children: label }
  return (
    <div
      data-orvek-diff-toolbar=""
      data-density={density}
      className={cn(
        CONTROLS_CONTAINER_CLASS,
        'flex w-full shrink-0 select-none flex-wrap items-center gap-1 border-border border-b px-2 py-1 font-sans',
        isCompact ? 'min-h-[26px] text-[11px]' : 'text-xs',
      )}
    >
      <SplitButton aria-label="Diff view">
        {VIEWS.map(({ view: own, label, title, Icon }) => (
          <Button
            key={own}
            {...TOOL}
            {...labelled(label)}
            icon={<Icon />}
            title={title}
            pressed={view === own}
            onClick={() => onView(own)}
          />
        ))}
      </SplitButton>
      <Button
        {...TOOL}
        {...labelled('Swap')}
        icon={<GitCompareArrowsGlyph />}
        aria-label="Swap sides"
        title={`Swap sides — currently comparing ${leftLabel} → ${rightLabel}`}
        pressed={swap.isOn}
        onClick={swap.toggle}
      />
      {view !== 'highlight' && (
        <>
          <Toggle name="Toggle line numbers" icon={<HashGlyph />} isOn={numbers.isOn} toggle={numbers.toggle} />
          <Toggle
            name="Toggle word wrap"
            title={wrap.isFixed ? 'Word wrap is set by this surface' : undefined}
            icon={<WrapTextGlyph />}
            isOn={wrap.isOn}
            toggle={wrap.toggle}
            disabled={wrap.isFixed}
          />
          <Toggle
            name="Toggle collapsing of unchanged lines"
            title={
              folding.isOn
                ? 'Showing changes only — click to show all unchanged lines'
                : 'Showing all lines — click to collapse unchanged context'
            }
            icon={folding.isOn ? <FoldVerticalGlyph /> : <UnfoldVerticalGlyph />}
            isOn={folding.isOn}
            toggle={folding.toggle}
          />
          {props.changeCount > 0 && (
            <SplitButton aria-label="Change navigation">
              <Step name="Previous change" icon={<ChevronUpGlyph />} onClick={() => props.onStep(-1)} />
              <Step
                name={`Next change (${props.changeCount} total)`}
                icon={<ChevronDownGlyph />}
                onClick={() => props.onStep(1)}
              />
            </SplitButton>
          )}
        </>
      )}
      <span className="ms-auto flex min-w-0 items-center gap-2">
        <span aria-live="polite" className="text-muted-foreground tabular-nums">
          {diff.hasChanges ? summarizeDiffStats(diff.stats) : 'No changes'}
          {diff.whitespaceOnly && <span className="text-warning-ink"> (whitespace only)</span>}
        </span>
        {props.end}
      </span>
    </div>
  )
}

/**
 * Spread before a button's other props, so that those win. It may stand below the component
 * because it is read only when something is drawn.
 */
const TOOL = { variant: 'quiet', placement: 'toolbar' } as const

interface ToggleProps extends Switch {
  name: string
  /** The name, where there is no more to say. */
  title?: string | undefined
  icon: ReactNode
  disabled?: boolean
}

/**
 * The default also applies to a `title` that is passed as undefined. The wrap switch relies on
 * this: it passes a text only when the wrapping is fixed, and shows its name otherwise.
 */
const Toggle = ({ name, title = name, icon, isOn, toggle, disabled }: ToggleProps) => (
  <Button {...TOOL} icon={icon} aria-label={name} title={title} pressed={isOn} disabled={disabled} onClick={toggle} />
)

/**
 * Unlike a toggle it passes no `pressed`, since a step is an action and has no state to show.
 */
const Step = ({ name, icon, onClick }: { name: string; icon: ReactNode; onClick(): void }) => (
  <Button {...TOOL} icon={icon} aria-label={name} title={name} onClick={onClick} />
)
