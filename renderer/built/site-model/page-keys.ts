import { ownValue } from '@quendal/kit/own-value'

/** Sections that each company begins with. They are offered once there is something in them. */
export const WORKSPACE_STARTERS = [
  '/workspace/inbox',
  '/workspace/time',
  '/workspace/directory',
  '/workspace/docs',
  '/workspace/tasks',
]
export const HOME_STARTERS = ['/resources', '/forms', '/tools']

/** The platform's standard page for each well-known path. */
export const PAGE_KEYS_BY_PATH: Readonly<Record<string, string>> = {
  '/': 'home',
  '/resources': 'resources',
  '/forms': 'forms',
  '/tools': 'tools',
  '/status': 'status',
  '/account': 'account',
  '/portal': 'portal',
  '/portal/messages': 'portal-messages',
  '/portal/documents': 'portal-documents',
  '/portal/billing': 'portal-billing',
  '/portal/applications': 'portal-applications',
  '/portal/support': 'portal-support',
  '/workspace': 'workspace',
  '/workspace/dashboard': 'workspace-dashboard',
  '/workspace/inbox': 'workspace-inbox',
  '/workspace/tasks': 'workspace-tasks',
  '/workspace/time': 'workspace-time',
  '/workspace/directory': 'workspace-directory',
  '/workspace/docs': 'workspace-docs',
  '/workspace/teams': 'workspace-teams',
}

export const PORTAL_PAGE_KEYS = [
  'portal',
  'portal-messages',
  'portal-documents',
  'portal-billing',
  'portal-applications',
  'portal-support',
  'workspace-dashboard',
]

/** Lists what a section holds, under the section's own label, so it suits every section. */
const PAGE_KEY_OF_OTHERS = 'resources'

/** The standard page of a section, before its newer versions are followed. */
export const pageKeyOfSection = (path: string | null): string =>
  ownValue(PAGE_KEYS_BY_PATH, path ?? '/') ?? PAGE_KEY_OF_OTHERS
