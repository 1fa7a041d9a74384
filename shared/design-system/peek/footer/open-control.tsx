/*
 * Draws the Open button joined to a chevron whose menu is loaded on demand. Until the menu is
 * wanted, the chevron is a placeholder with the props of useDeferredMenu: hover and focus start
 * the load, and a press also marks the menu as wanted once it has arrived. OpenControl then puts
 * LazyOpenMenu in the placeholder's stead. After a failed load the placeholder remains.
 */
import { Button, type ButtonProps, SplitButton } from '@quendal/design-system/control-button'
import type { OpenControlMenuProps, OpenWays } from '@quendal/design-system/open-control-menu'
import { ChevronDownGlyph, Maximize2Glyph } from '@quendal/icons/glyphs'
import { browserOnlyLoader } from '@quendal/kit/chunk-loading'
import { type ClientLazy, clientLazy } from '@quendal/kit/lazy'
import { openWindow } from '@quendal/kit/outbound'
import { type KeyboardEvent, useState } from 'react'
import { addressOf } from '../address'
import { usePeekHold } from '../card/hold'
import { keepFromRow } from '../links'

const LazyOpenMenu = /* @__PURE__ */ clientLazy<OpenControlMenuProps>(
  typeof window === 'undefined'
    ? browserOnlyLoader('OpenControlMenu')
    : async () => (await import('@quendal/design-system/open-control-menu')).OpenControlMenu,
)

function ignoreFailedLoad(): void {
  // The placeholder stays, and the next press loads again.
}

/** For a button that becomes the trigger of a lazily loaded menu once that is wanted. */
export function useDeferredMenu({ preload }: Pick<ClientLazy<never>, 'preload'>) {
  // Set only after a successful load and not reset, so the menu stays mounted once it has replaced
  // the placeholder.
  const [wanted, setWanted] = useState(false)
  const warm = () => void preload().catch(ignoreFailedLoad)
  const open = () => void preload().then(() => setWanted(true), ignoreFailedLoad)
  const placeholderProps = {
    'aria-haspopup': 'menu',
    'aria-expanded': false,
    onPointerEnter: warm,
    onFocus: warm,
    onClick: open,
    // Enter and Space reach a button as a click, so ArrowDown alone needs handling here. Its
    // default is cancelled to keep the page from scrolling.
    onKeyDown(event: KeyboardEvent) {
      if (event.key !== 'ArrowDown') return
      event.preventDefault()
      open()
    },
  } as const
  return { wanted, open, placeholderProps }
}

/**
 * These are the sources that openBest in OpenControl draws on. A way added to one belongs in the
 * other too, or a caller could make room for a control that draws nothing.
 */
export const hasOpenWays = (ways: OpenWays): boolean =>
  Boolean(ways.onOpenCanvas || ways.onOpenWindow || addressOf(ways.href) || ways.onToolAdmin || ways.extra?.length)

export interface OpenControlProps extends Pick<ButtonProps, 'className' | 'size' | 'disabled'> {
  ways: OpenWays
  /** Replaces the opening of `href` in a new tab. */
  onNewTab?(): unknown
}

/** "Open" in the best way there is, joined to a menu of all ways. */
export function OpenControl({ ways, onNewTab, className, size, disabled }: OpenControlProps) {
  const { wanted, placeholderProps } = useDeferredMenu(LazyOpenMenu)
  const [closed, setClosed] = useState(false)
  // The hold starts with the swap, before the menu has reported anything, because closed begins as
  // false. Later reports release it and take it again.
  usePeekHold(wanted && !closed)

  const href = addressOf(ways.href)
  const openNewTab = href ? (onNewTab ?? (() => void openWindow(href, '_blank', 'noopener'))) : undefined
  // The order is the preference. With only an address, Open uses a new tab; if onOpenWindow is
  // given too, that runs and the new tab is left to the menu.
  const openBest = ways.onOpenCanvas ?? ways.onOpenWindow ?? openNewTab ?? ways.extra?.[0]?.onSelect ?? ways.onToolAdmin
  if (!openBest) return null

  // The placeholder and the real trigger share these props, so the swap changes neither the look
  // nor the accessible name.
  const chevron = {
    size,
    disabled,
    icon: <ChevronDownGlyph />,
    'aria-label': 'More ways to open',
    title: 'More ways to open',
  }
  return (
    <SplitButton
      data-open-control=""
      className={className}
      onClick={keepFromRow}
      // Escape and Tab are the layers' keys, not a row's.
      onKeyDown={(event) => event.key !== 'Escape' && event.key !== 'Tab' && keepFromRow(event)}
    >
      <Button
        data-open-control-press=""
        size={size}
        disabled={disabled}
        icon={<Maximize2Glyph />}
        onClick={() => openBest()}
      >
        Open
      </Button>
      {wanted ? (
        <LazyOpenMenu
          trigger={<Button {...chevron} />}
          ways={ways}
          onNewTab={openNewTab}
          onOpenChange={(open) => setClosed(!open)}
        />
      ) : (
        <Button {...chevron} {...placeholderProps} />
      )}
    </SplitButton>
  )
}
