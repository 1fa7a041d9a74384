import { type EscapeLayer, pushEscapeLayer } from '@quendal/design-system/layers'
import { useEffect } from 'react'

/** The menus that drop down over the page. */
const SITE_MENUS = 'details:is([data-site-phone-menu], [data-site-account-menu])'

const openMenus = () => [...document.querySelectorAll<HTMLDetailsElement>(`${SITE_MENUS}[open]`)]

/** The keyboard would else stay on something that is no longer there. */
function close(menu: HTMLDetailsElement): void {
  const hadKeyboard = menu.contains(document.activeElement)
  menu.open = false
  if (hadKeyboard) menu.querySelector('summary')?.focus()
}

/** Keeps at most one menu of the site open, and closes it as menus are closed. */
export function SiteMenuCloser() {
  useEffect(() => {
    const layers = new Map<HTMLDetailsElement, EscapeLayer>()

    function forget(menu: HTMLDetailsElement): void {
      layers.get(menu)?.release()
      layers.delete(menu)
    }

    function onToggle({ target }: Event): void {
      if (!(target instanceof HTMLDetailsElement) || !target.matches(SITE_MENUS)) return
      forget(target)
      if (!target.open) return
      for (const menu of openMenus()) if (menu !== target) menu.open = false
      const layer = pushEscapeLayer((event) => {
        forget(target)
        // The page may have been left meanwhile.
        if (!target.isConnected || !target.open) return 'pass'
        event.preventDefault()
        target.open = false
        target.querySelector('summary')?.focus()
      })
      layers.set(target, layer)
    }

    function onClick({ target }: Event): void {
      if (!(target instanceof Element)) return
      for (const menu of openMenus()) if (!menu.contains(target) || target.closest('a[href]')) close(menu)
    }

    /** Tab has led out of it. A press elsewhere in the page has its own way. */
    function onFocus({ target }: FocusEvent): void {
      for (const menu of openMenus()) if (target instanceof Node && !menu.contains(target)) menu.open = false
    }

    // "toggle" does not bubble.
    document.addEventListener('toggle', onToggle, true)
    document.addEventListener('click', onClick)
    document.addEventListener('focusin', onFocus)
    return () => {
      document.removeEventListener('toggle', onToggle, true)
      document.removeEventListener('click', onClick)
      document.removeEventListener('focusin', onFocus)
      for (const menu of [...layers.keys()]) forget(menu)
    }
  }, [])
  return null
}
