import type { App } from '@quendal/window-layer/port'

/** What a window or a view shows before its page has drawn, so that nothing flashes white in the dark. */
export function groundColor(app: Pick<App, 'isDark'>): string {
  return app.isDark() ? '#1e1e1e' : '#ffffff'
}
