import { cn } from '@quendal/design-system/cn'
import { OutboundLink } from '@quendal/design-system/links/outbound-link'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { clientLazy } from '@quendal/kit/lazy'
import { type PointerEvent, type ReactNode, useCallback, useEffect, useRef, useState } from 'react'

const HOVER_MS = 250

/** A link that the pointer rests on. */
export interface HoverTarget {
  readonly href: string
  readonly label: string
  readonly link: HTMLAnchorElement
  /** Where in the window the pointer came in. */
  readonly x: number
  readonly y: number
}

const LinkHoverMenu = clientLazy(() => loadWithRecovery(async () => (await import('./link-hover-menu')).LinkHoverMenu))

/** `open` takes effect when nothing cancels it for a moment. */
function useHoverIntent<Target>() {
  const [target, setTarget] = useState<Target>()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const cancel = useCallback(() => clearTimeout(timer.current), [])
  useEffect(() => cancel, [cancel])
  const open = (next: Target) => {
    cancel()
    timer.current = setTimeout(() => setTarget(next), HOVER_MS)
  }
  const close = useCallback(() => {
    cancel()
    setTarget(undefined)
  }, [cancel])
  return { target, open, cancel, close }
}

/** A link that offers a small menu to whoever rests on it. */
export function HoverMenuLink({ href, children }: { href: string; children?: ReactNode }) {
  const { target, open, cancel, close } = useHoverIntent<HoverTarget>()
  function rest({ currentTarget: link, clientX: x, clientY: y }: PointerEvent<HTMLAnchorElement>) {
    // Whoever comes back from the menu finds it where it was.
    if (target) return
    open({ href, label: link.textContent || 'Link', link, x, y })
  }
  return (
    <>
      <OutboundLink
        href={href}
        className={cn('font-medium text-primary-ink underline', target && 'brightness-75 dark:brightness-125')}
        onPointerEnter={rest}
        onPointerLeave={cancel}
      >
        {children}
      </OutboundLink>
      {target && <LinkHoverMenu target={target} onClose={close} />}
    </>
  )
}
