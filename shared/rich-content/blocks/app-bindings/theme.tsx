import { createListeners } from '@quendal/kit/listeners'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useSyncExternalStore } from 'react'
import { bindHostHook } from './bind'

type ThemeMode = 'light' | 'dark'

const systemIsDark = () => matchMedia('(prefers-color-scheme: dark)')

/** What the page shows: the choice on its root, else the system's. */
function shownTheme(): ThemeMode {
  const { classList, dataset } = document.documentElement
  for (const mode of ['dark', 'light'] as const) if (classList.contains(mode) || dataset.theme === mode) return mode
  return systemIsDark().matches ? 'dark' : 'light'
}

const listeners = createListeners('[rich-content] a reader of the theme threw')
let stopWatching: (() => void) | undefined

function watchPage(): () => void {
  const tell = () => listeners.tell()
  const root = new MutationObserver(tell)
  root.observe(document.documentElement, { attributeFilter: ['class', 'data-theme'] })
  const system = systemIsDark()
  system.addEventListener('change', tell)
  return () => {
    root.disconnect()
    system.removeEventListener('change', tell)
  }
}

/** One watch for all who follow the page's theme, while there is anybody. */
export function subscribeToTheme(listener: () => void): () => void {
  const stop = listeners.subscribe(listener)
  stopWatching ??= watchPage()
  return () => {
    stop()
    if (listeners.size > 0) return
    stopWatching?.()
    stopWatching = undefined
  }
}

const useShownTheme = () => useSyncExternalStore(subscribeToTheme, shownTheme, () => 'light' as const)

export const useThemeMode = bindHostHook('useThemeMode', useShownTheme, 'theme follows prefers-color-scheme')

const ThemeScopeContext = sharedContext<ThemeMode | undefined>('@quendal/rich-content/theme-scope', undefined)

/** Draws what is inside as in a light or a dark page. Any other value changes nothing. */
export function ThemeModeScope({ value, children }: { value?: string; children: ReactNode }) {
  return value === 'light' || value === 'dark' ? (
    <ThemeScopeContext value={value}>{children}</ThemeScopeContext>
  ) : (
    children
  )
}

export function useThemeModeOrScope(): ThemeMode {
  const ofPage = useThemeMode()
  return use(ThemeScopeContext) ?? ofPage
}
