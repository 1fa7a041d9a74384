/*
 * Builds the frame of a peek card and tells the parts inside how to draw themselves. It reads the
 * window and sheet contexts around it, settles size, orientation and density from them and from
 * its props, and publishes the result as one state through PeekContext. In a sheet the children
 * are rearranged into one scroller with the footer inside or below it; elsewhere they are drawn in
 * the order given. Keyboard focus inside the card holds the surrounding surface open.
 */
import { knownWord } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { isKeyboardFocus } from '@quendal/design-system/input-mode'
import { composeEventHandlers } from 'radix-ui/internal'
import { Children, type ComponentProps, type ReactNode, use, useMemo, useState } from 'react'
import { PeekBodySkeleton } from './body'
import {
  PeekContext,
  type PeekDensity,
  PeekSheetContext,
  type PeekSheetFooter,
  type PeekState,
  PeekWindowContext,
} from './contexts'
import { usePeekHold } from './hold'
import { isPart } from './part-marks'
import { ScrollBox } from './scroll-box'
import {
  PEEK_CARD_SIZES,
  type PeekHeightRule,
  type PeekOrientation,
  type PeekSize,
  type PeekWidthRule,
  sizeStyle,
} from './sizes'

export interface PeekCardLook {
  size?: PeekSize
  orientation?: PeekOrientation
  height?: PeekHeightRule
  density?: PeekDensity
  /** "bare" fills the box it is put in; "inline" stands in a page's own flow. */
  frame?: 'surface' | 'bare' | 'inline'
  heading?: PeekState['heading']
  width?: PeekWidthRule
  /**
   * Swaps the body for a skeleton, marks the card busy and, on a surface, fixes its height
   * whatever the height prop says.
   */
  loading?: boolean
}

export interface PeekCardProps extends ComponentProps<'div'>, PeekCardLook {}

function densityOf(given: PeekDensity | undefined, size: PeekSize): PeekDensity {
  // Any other value, at runtime too, falls back to the size: xs and sm are compact, the larger
  // ones comfortable.
  if (given === 'compact' || given === 'comfortable') return given
  return size === 'xs' || size === 'sm' ? 'compact' : 'comfortable'
}

function SheetLayout({ footer, children }: { footer: PeekSheetFooter; children: ReactNode }) {
  // Flattens arrays and gives every element a key, which the filtered lists below need. It does
  // not open fragments, so a footer wrapped in one is not found and scrolls with the rest.
  const parts = Children.toArray(children)
  const footers = parts.filter((part) => isPart('footer', part))
  return (
    <>
      <ScrollBox data-orvek-peek-scroller="" className="flex-auto">
        {/* One element, whose height is the card's natural one. */}
        <div>
          {parts.filter((part) => !footers.includes(part))}
          {footer === 'inline' && footers}
        </div>
      </ScrollBox>
      {footer !== 'inline' && footers}
    </>
  )
}

/** The frame of a quick look at one thing. Its children are a header, a body and a footer, in their order. */
export function PeekCard({
  size: givenSize,
  orientation: givenOrientation,
  height = 'fit',
  density: givenDensity,
  frame = 'surface',
  heading = 'card',
  width = 'size',
  loading = false,
  className,
  style,
  children,
  onFocus,
  onBlur,
  ...props
}: PeekCardProps) {
  const [window, sheet] = [use(PeekWindowContext), use(PeekSheetContext)]
  const size = knownWord(PEEK_CARD_SIZES, givenSize) ?? 'md'
  // A sheet overrules the props: it is portrait and comfortable whatever was asked for.
  const orientation = !sheet && givenOrientation === 'landscape' ? 'landscape' : 'portrait'
  const density = sheet ? 'comfortable' : densityOf(givenDensity, size)
  const inline = frame === 'inline'
  // Every part reads this object through context, so it keeps its identity until one of the fields
  // changes.
  const state = useMemo<PeekState>(
    () => ({ size, orientation, density, window, loading, sheet, inline, heading }),
    [size, orientation, density, window, loading, sheet, inline, heading],
  )

  // React's focus and blur events bubble, so focus on anything inside the card counts. Focus that
  // came by pointer does not hold the surface open.
  const [hasKeyboard, setHasKeyboard] = useState(false)
  usePeekHold(hasKeyboard)

  // Only direct children are looked at: a body inside a fragment or a wrapper component stays as
  // it is while loading.
  const parts = Children.map(children, (child) => (loading && isPart('body', child) ? <PeekBodySkeleton /> : child))
  // Only a surface is sized here; a sheet, a bare or an inline card takes its measure from its
  // surroundings. The caller's style is spread after the computed one and wins over it.
  const isSurface = !sheet && !inline && frame !== 'bare'
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears where the keyboard is.
    <div
      data-orvek-peek-card=""
      {...(sheet
        ? { 'data-presentation': 'sheet' }
        : { 'data-size': size, 'data-orientation': orientation, 'data-density': density, 'data-frame': frame })}
      aria-busy={loading || undefined}
      className={cn('orvek-peek-card', isSurface && 'orvek-peek-surface', className)}
      style={
        isSurface
          ? { ...sizeStyle(PEEK_CARD_SIZES[size][orientation], width, loading ? 'fixed' : height), ...style }
          : style
      }
      onFocus={composeEventHandlers(onFocus, () => setHasKeyboard(isKeyboardFocus()))}
      onBlur={composeEventHandlers(onBlur, () => setHasKeyboard(false))}
      {...props}
    >
      <PeekContext value={state}>
        {/* A card that opens from this one is neither this window's nor this sheet's. */}
        <PeekWindowContext value={null}>
          <PeekSheetContext value={null}>
            {sheet ? <SheetLayout footer={sheet.footer}>{parts}</SheetLayout> : parts}
          </PeekSheetContext>
        </PeekWindowContext>
      </PeekContext>
    </div>
  )
}
PeekCard.displayName = 'PeekCard'
