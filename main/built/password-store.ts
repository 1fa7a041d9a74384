import type { App } from '@quendal/window-layer/port'

/** Has sign-ins sealed by the desktop's Secret Service wherever there is one. Call it before any profile is used. */
export function passwordStoreSwitch(app: Pick<App, 'system' | 'args' | 'addSwitch'>): void {
  const named = app.args.some((arg) => arg === '--password-store' || arg.startsWith('--password-store='))
  if (app.system === 'linux' && !named) app.addSwitch('password-store', 'gnome-libsecret')
}
