// The bars, buttons and bodies that all JSON views share.
import type { DataAttributes } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { Children, type ComponentType, type CSSProperties, isValidElement, type ReactNode } from 'react'

/**
 * `icon` and `children` are taken out because the button draws `Icon` itself and has no other
 * content. The rest is spread last, so a caller can replace the variant or the label.
 */
interface IconButtonProps extends Omit<ButtonProps, 'icon' | 'children'> {
  /** Names the button, and is its tip. */
  title: string
  Icon: ComponentType<{ className?: string }>
}

/** A button of the viewer's header, or of a row. */
export const JsonIconButton = ({ Icon, title, ...props }: IconButtonProps) => (
  <Button variant="quiet" placement="cell-glyph" icon={<Icon />} aria-label={title} title={title} {...props} />
)

interface SubbarProps extends DataAttributes {
  children?: ReactNode
  /**
   * Only undefined leaves the end part out; false or null would still draw its empty span.
   */
  end?: ReactNode
  className?: string
}

/** The bar on top of a view. In a narrow place its buttons take a second line, so that each can be reached. */
export function JsonSubbar({ children, end, className, ...attributes }: SubbarProps) {
  return (
    <div
      data-orvek-json-subbar=""
      {...attributes}
      className={cn(
        'flex min-h-6 shrink-0 flex-wrap items-center gap-x-0.5 border-border border-b bg-card px-1.5 text-footnote text-muted-foreground',
        className,
      )}
    >
      {children}
      {end !== undefined && (
        <span className="ms-auto flex min-w-0 items-center gap-1.5 truncate ps-2 tabular-nums">{end}</span>
      )}
    </div>
  )
}

export interface SubbarButtonProps extends ButtonProps {
  active?: boolean
}

/**
 * Puts a lone glyph into the button's `icon` and leaves other content as `children`. The caller's
 * props are spread after that, so an `icon` given outright stands.
 */
export function SubbarButton({ active, children, ...props }: SubbarButtonProps) {
  // `toArray` drops null, undefined and booleans, so `copied && 'Copied'` counts as no child while
  // nothing is copied.
  const [only, ...others] = Children.toArray(children)
  // A component such as `WrapTextGlyph` counts as a glyph; the text `Full` is no element, and a
  // span has a string as its type, so both stay children.
  const isGlyph = others.length === 0 && isValidElement(only) && typeof only.type !== 'string'
  return (
    <Button
      variant="quiet"
      placement="strip"
      pressed={active}
      data-strip-glyph={isGlyph ? '' : undefined}
      {...(isGlyph ? { icon: only } : { children })}
      {...props}
    />
  )
}

export const SubbarDivider = () => <span aria-hidden className="mx-1 h-3 w-px shrink-0 bg-border" />

interface PlaceProps {
  /**
   * Wins over `maxHeight`: with both given, `bodyStyle` sets no height and the flex layout
   * decides.
   */
  fill?: boolean
  /** In pixels. */
  maxHeight?: number
  className?: string
}

/** The height of what stands under a bar: all that is left, or at most so much. */
export const bodyStyle = ({ fill, maxHeight }: PlaceProps): CSSProperties | undefined =>
  fill || maxHeight === undefined ? undefined : { maxHeight }

/** The scrolling body of a pane. */
export function JsonPaneBody({ fill, maxHeight, className, children }: PlaceProps & { children?: ReactNode }) {
  return (
    <div
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it.
      tabIndex={0}
      style={bodyStyle({ fill, maxHeight })}
      className={cn(
        'overflow-auto bg-background outline-none focus-visible:ring-2 focus-visible:ring-ring focus-visible:ring-inset',
        fill && 'min-h-0 flex-1',
        className,
      )}
    >
      {children}
    </div>
  )
}

/**
 * Both the default and the upper limit: a `height` of 400 gives 160 and one of 90 gives 90, unless
 * `fill` takes the space that is left.
 */
const LOADING_HEIGHT = 160

export function JsonPaneLoading({ fill, height = LOADING_HEIGHT }: { fill?: boolean; height?: number }) {
  return (
    <>
      <JsonSubbar>Loading view</JsonSubbar>
      <div
        className={cn('bg-background', fill && 'min-h-0 flex-1')}
        style={fill ? undefined : { height: Math.min(height, LOADING_HEIGHT) }}
      />
    </>
  )
}

interface ViewMode<Value extends string> {
  readonly value: Value
  readonly title: string
  readonly Icon: ComponentType<{ className?: string }>
  readonly disabled?: boolean
  /**
   * Shown in the tip only while `disabled` is true; the `aria-label` stays the plain title.
   */
  readonly reason?: string
}

interface ViewModeButtonsProps<Value extends string> {
  options: readonly ViewMode<Value>[]
  value: Value
  onPick(value: Value): void
}

export function ViewModeButtons<Value extends string>({ options, value, onPick }: ViewModeButtonsProps<Value>) {
  return (
    <>
      <SubbarDivider />
      {options.map(({ value: option, title, Icon, disabled, reason }) => (
        <SubbarButton
          key={option}
          active={option === value}
          disabled={disabled}
          aria-label={title}
          title={titleWithReason(title, disabled ? reason : undefined)}
          onClick={() => onPick(option)}
        >
          <Icon className="size-3" />
        </SubbarButton>
      ))}
    </>
  )
}

/**
 * An empty reason counts as none, so no dash is left hanging: `Table` with `no rows` gives `Table
 * — no rows`, and with an empty text just `Table`.
 */
export const titleWithReason = (title: string, reason: string | undefined): string =>
  reason ? `${title} — ${reason}` : title
