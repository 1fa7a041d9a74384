/*
 * Draws the rows of a settings group: one kind holds a label beside its controls, the other is
 * itself a button that opens or adds something. Both share the text layout and the second line,
 * and leave out parts that aren't given. A navigation row passes its click through the action
 * hook, whose phase then drives the busy state and the glyph at the end. States and tones go out
 * as data attributes for the style sheet.
 */
import type { DataAttributes, Word } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { ControlRow } from '@quendal/design-system/control-button'
import { ActionPhaseGlyph, type PressAction, useActionClick } from '@quendal/design-system/press'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import { PlusIcon15 } from '@quendal/icons/icons-15'
import type { ComponentProps, ReactNode } from 'react'

type Tone = Word<'default' | 'primary' | 'success' | 'warning' | 'danger' | 'info'>

interface RowText {
  label: ReactNode
  line?: ReactNode
  lineTone?: Tone
}

/**
 * The default tone sets no attribute, so the line keeps its plain style, and without a line no
 * empty element is left.
 */
function RowLine({ line, lineTone }: Omit<RowText, 'label'>) {
  if (!isGiven(line)) return null
  return (
    <span className="orvek-control-setting-line" data-tone={lineTone === 'default' ? undefined : lineTone}>
      {line}
    </span>
  )
}

export interface SettingRowProps extends RowText {
  /** The id of the control that the label names. */
  htmlFor?: string
  /** Puts the controls under the text: always, or with "narrow" only where the group is narrow. */
  stack?: boolean | Word<'always' | 'narrow'>
  className?: string
  /** The controls. */
  children?: ReactNode
}

export function SettingRow({ label, line, lineTone, htmlFor, stack, className, children }: SettingRowProps) {
  // Without a control to name, a label element would point at nothing, so a span takes its place.
  const Label = htmlFor ? 'label' : 'span'
  // A stack of true comes out as "true" and a word as itself, while false leaves the attribute
  // off.
  return (
    <div
      data-orvek-setting-row=""
      data-stack={stack || undefined}
      className={cn('orvek-control-setting-row', className)}
    >
      <div className="orvek-control-setting-text">
        <Label htmlFor={htmlFor} className="orvek-control-setting-label">
          {label}
        </Label>
        <RowLine line={line} lineTone={lineTone} />
      </div>
      {isGiven(children) && (
        <ControlRow nowrap data-orvek-row-actions="">
          {children}
        </ControlRow>
      )}
    </div>
  )
}

/**
 * The native value, children and click handler are left out because the row gives the first and
 * last other types and builds its content from its own props.
 */
export interface SettingNavRowProps
  extends RowText,
    Omit<ComponentProps<'button'>, 'value' | 'children' | 'onClick'>,
    DataAttributes {
  /** While a promise that it answers is pending, the row is busy. */
  onClick?: PressAction<HTMLButtonElement>
  icon?: ReactNode
  /** The tone of the icon's tile. */
  tone?: string
  value?: ReactNode
  /**
   * Unlike the tone of the line, this one is written out even when it is "default".
   */
  valueTone?: Tone
}

/** A row that opens a page. */
export function SettingNavRow({
  label,
  line,
  lineTone,
  icon,
  tone = 'neutral',
  value,
  valueTone = 'default',
  type = 'button',
  onClick: action,
  className,
  ...props
}: SettingNavRowProps) {
  // The hook's handler goes on the button in place of the caller's. While there is a phase, its
  // glyph stands where the chevron was, and only "busy" sets the busy attribute.
  const { phase, onClick } = useActionClick(action)
  // Inside are spans, not blocks, because a button may hold only phrasing content. The remaining
  // props come last and can override the attributes, but not the click handler, which was taken
  // out above.
  return (
    <button
      type={type}
      data-orvek-setting-row=""
      data-orvek-setting-nav=""
      data-clickable=""
      data-action={phase}
      aria-busy={phase === 'busy' || undefined}
      className={cn('orvek-control-setting-row orvek-control-setting-nav', className)}
      onClick={onClick}
      {...props}
    >
      {isGiven(icon) && (
        <span className="orvek-control-setting-tile" data-tone={tone} aria-hidden>
          {icon}
        </span>
      )}
      <span className="orvek-control-setting-text">
        <span className="orvek-control-setting-label" data-orvek-setting-label="">
          {label}
        </span>
        <RowLine line={line} lineTone={lineTone} />
      </span>
      {isGiven(value) && (
        <span className="orvek-control-setting-value" data-tone={valueTone}>
          {value}
        </span>
      )}
      {phase ? (
        <ActionPhaseGlyph phase={phase} className="orvek-control-setting-end" />
      ) : (
        <ChevronRightGlyph className="orvek-control-setting-chevron orvek-control-setting-end" />
      )}
    </button>
  )
}
SettingNavRow.displayName = 'SettingNavRow'

export function SettingAddRow({ className, ...props }: Omit<SettingNavRowProps, 'icon' | 'tone'>) {
  // The caller's props come first here, so the plus and the neutral tone stay fixed. The extra
  // data attribute reaches the button through the navigation row's remaining props.
  return (
    <SettingNavRow
      {...props}
      icon={<PlusIcon15 />}
      tone="neutral"
      data-orvek-setting-add=""
      className={cn('orvek-control-setting-add', className)}
    />
  )
}
SettingAddRow.displayName = 'SettingAddRow'
