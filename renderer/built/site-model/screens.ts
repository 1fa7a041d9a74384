import { ownValue } from '@quendal/kit/own-value'

/** The pages that every site has, whatever its sections. */
export const SCREEN_KEYS = [
  'sign-in',
  'auth-signup',
  'auth-reset',
  'auth-verify',
  'auth-invite',
  'not-found',
  'under-construction',
  'privacy',
  'terms',
  'form-done',
  'workspace-crm',
  'workspace-hr',
] as const

export type ScreenKey = (typeof SCREEN_KEYS)[number]

/** The key under which a company's own file for a screen is stored. */
export const systemScreenKey = (screen: ScreenKey): string => `system:${screen.replaceAll('-', '_')}`

const LEGAL_SCREENS: Readonly<Record<string, ScreenKey>> = { '/privacy': 'privacy', '/terms': 'terms' }

/** The platform's apps that a company may draw itself, inside its workspace. */
export const WORKSPACE_APPS = {
  crm: { screen: 'workspace-crm', path: '/crm' },
  hr: { screen: 'workspace-hr', path: '/hr' },
} as const satisfies Record<string, { readonly screen: ScreenKey; readonly path: string }>

export type WorkspaceAppKey = keyof typeof WORKSPACE_APPS

export const WORKSPACE_APP_KEYS: readonly WorkspaceAppKey[] = ['crm', 'hr']

export const workspaceAppPath = (key: WorkspaceAppKey): string => `/workspace/${key}`

/** The screen that a path names; null for the path of a section. */
export function screenOfPath(path: string): ScreenKey | null {
  const app = WORKSPACE_APP_KEYS.find((key) => workspaceAppPath(key) === path)
  return app ? WORKSPACE_APPS[app].screen : (ownValue(LEGAL_SCREENS, path) ?? null)
}

/** Whether the site draws that app itself: it then has a file for the app's screen. */
export const isOwnWorkspaceApp = (key: WorkspaceAppKey, screens: Readonly<Record<string, unknown>>): boolean =>
  Boolean(ownValue(screens, WORKSPACE_APPS[key].screen))
