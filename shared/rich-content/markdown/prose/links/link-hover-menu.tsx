import { useCopyFlash } from '@quendal/design-system/copy-flash'
import { usePortalContainer } from '@quendal/design-system/layers'
import { MenuLookDivider, MenuLookHeader, MenuLookItem, MenuLookPanel } from '@quendal/design-system/menu-look'
import { CheckGlyph, CopyGlyph, ExternalLinkGlyph, Link2Glyph } from '@quendal/icons/glyphs'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { openWindow } from '@quendal/kit/outbound'
import { InlineTitle } from '@quendal/rich-content/blocks/header/inline-title'
import { type CSSProperties, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import type { HoverTarget } from './hover-menu-link'
import { middleTruncate } from './middle-truncate'

const ROOM = { width: 280, height: 200 }
const EDGE = 10
const GAP = 4
const SLACK = { menu: 20, link: 5 }
const COPIED_MS = 2000

interface Point {
  readonly clientX: number
  readonly clientY: number
}

const isNear = ({ clientX: x, clientY: y }: Point, { left, right, top, bottom }: DOMRect, slack: number) =>
  x >= left - slack && x <= right + slack && y >= top - slack && y <= bottom + slack

/** Below the line that the pointer is on, or above it, so that the link can still be pressed, and a picture in it. */
function placeOf({ link, x, y }: HoverTarget): CSSProperties {
  const boxes = [link, ...link.querySelectorAll('*')].flatMap((part) => [...part.getClientRects()])
  const around = boxes.filter((box) => y >= box.top && y <= box.bottom)
  const line = around.length > 0 ? around : [link.getBoundingClientRect()]
  const [top, bottom] = [Math.min(...line.map((box) => box.top)), Math.max(...line.map((box) => box.bottom))]
  const left = x + ROOM.width > innerWidth ? Math.max(EDGE, innerWidth - ROOM.width - EDGE) : x
  const below = innerHeight - bottom
  const isBelow = below >= ROOM.height || below >= top
  return isBelow ? { left, top: bottom + GAP } : { left, bottom: innerHeight - top + GAP }
}

/** Closes the menu that is open in the page. */
let closeOpenMenu: (() => void) | undefined

interface LinkHoverMenuProps {
  target: HoverTarget
  onClose(): void
}

/** It goes when the pointer leaves both it and its link, and when the link is scrolled away from it. */
export function LinkHoverMenu({ target, onClose }: LinkHoverMenuProps) {
  const { href, link } = target
  const label = target.label.trim() || 'Link'
  const box = useRef<HTMLDivElement>(null)
  const container = usePortalContainer()
  const [place] = useState(() => placeOf(target))
  const { copied, flash } = useCopyFlash(COPIED_MS)

  useEffect(() => {
    if (closeOpenMenu !== onClose) closeOpenMenu?.()
    closeOpenMenu = onClose
    return () => {
      if (closeOpenMenu === onClose) closeOpenMenu = undefined
    }
  }, [onClose])

  // As soon as it is seen, the link may be scrolled away.
  useLayoutEffect(() => {
    function follow(pointer: PointerEvent) {
      const isAtMenu = box.current && isNear(pointer, box.current.getBoundingClientRect(), SLACK.menu)
      const isAtLink = link.isConnected && isNear(pointer, link.getBoundingClientRect(), SLACK.link)
      if (!isAtMenu && !isAtLink) onClose()
    }
    const scrolled = ({ target }: Event) => {
      if (target instanceof Node && target.contains(link)) onClose()
    }
    const page = document.documentElement
    document.addEventListener('pointermove', follow)
    document.addEventListener('scroll', scrolled, true)
    // Out there, as above a browser that the link has opened, its moves are not heard.
    page.addEventListener('pointerleave', onClose)
    return () => {
      document.removeEventListener('pointermove', follow)
      document.removeEventListener('scroll', scrolled, true)
      page.removeEventListener('pointerleave', onClose)
    }
  }, [link, onClose])

  function open() {
    try {
      openWindow(href, '_blank', 'noopener')
    } catch (error) {
      console.error('Failed to open link:', error)
    }
  }

  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps presses from the text, of which it is a part for React.
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above.
    <div
      ref={box}
      data-testid="link-hover-menu"
      className="fixed z-100 w-70"
      style={place}
      onMouseDown={(event) => event.preventDefault()}
      onClick={(event) => event.stopPropagation()}
    >
      <MenuLookPanel roving aria-label={label}>
        <MenuLookHeader
          mark={<Link2Glyph className="size-4" />}
          title={
            <span title={label}>
              <InlineTitle text={label} links="text" />
            </span>
          }
          subtitle={
            <span title={href} className="wrap-anywhere whitespace-normal">
              {middleTruncate(href)}
            </span>
          }
        />
        <MenuLookDivider />
        <MenuLookItem
          icon={copied ? <CheckGlyph className="text-success-ink" /> : <CopyGlyph />}
          label={copied ? 'Copied!' : 'Copy link'}
          onClick={async () => {
            if (await copyTextToClipboard(href)) flash()
          }}
        />
        <MenuLookItem icon={<ExternalLinkGlyph />} label="Open in new tab" onClick={open} />
      </MenuLookPanel>
    </div>,
    container ?? document.body,
  )
}
