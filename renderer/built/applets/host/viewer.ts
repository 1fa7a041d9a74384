// Who looks at the applets of a page.
import { type AppletViewer, toAppletError } from '@quendal/applets/contract'
import { readSessionPerson, SessionReadError } from '@quendal/auth/custody/session-person'
import { activeOrganizationIds } from '@quendal/data/organizations/active-memberships'
import { distinctIds } from '@quendal/data/stored-values'
import type { AppletHostRoot, KnownViewer } from './page-hosts'

const NOBODY: KnownViewer = { userId: null, organizationIds: [], guest: true, isWhole: true }

/** An unreadable session counts as none: the applet then shows what visitors see. */
async function readPerson({ options, report }: AppletHostRoot) {
  try {
    return { person: await readSessionPerson(options.client), isRead: true }
  } catch (failure) {
    const isUnread = failure instanceof SessionReadError
    const error = toAppletError(failure, 'session_unreadable')
    report({
      ...(isUnread ? { ...error, code: 'session_unreadable', retryable: true } : error),
      where: 'viewer.session',
    })
    return { person: null, isRead: false }
  }
}

export async function readKnownViewer(root: AppletHostRoot): Promise<KnownViewer> {
  const { person, isRead } = await readPerson(root)
  if (!person) return { ...NOBODY, isWhole: isRead }
  const { userId, isAnonymous } = person
  const who = { userId, guest: isAnonymous, ...(isAnonymous && { anonymous: true as const }) }
  try {
    return { ...who, organizationIds: distinctIds(await activeOrganizationIds(root.db, userId)), isWhole: true }
  } catch (failure) {
    root.report({ ...toAppletError(failure), where: 'viewer.memberships' })
    return { ...who, organizationIds: [], isWhole: false }
  }
}

export async function readViewer(root: AppletHostRoot): Promise<AppletViewer> {
  const { isWhole, ...viewer } = await root.knownViewer.get()
  return {
    ...viewer,
    activeOrganizationId: activeOrganizationOf(root, viewer),
    ...(!isWhole && { unsure: true as const }),
  }
}

function activeOrganizationOf(
  { options, guestOrganizationId }: AppletHostRoot,
  { userId, anonymous, organizationIds }: Omit<KnownViewer, 'isWhole'>,
): string | null {
  if (userId === null) return null
  if (!anonymous) return options.activeOrganizationId?.() ?? null
  const [only, ...others] = organizationIds
  return guestOrganizationId ?? (others.length === 0 ? (only ?? null) : null)
}

/** Everything that depends on who looks is read again. */
export function forgetViewer(root: AppletHostRoot): void {
  root.knownViewer.forget()
  root.recordsClient.forget()
  for (const host of [...root.hosts.values()]) host.resetData()
}

/** Whether the page could begin a session for somebody who has none. */
export async function attemptGuestSession(root: AppletHostRoot): Promise<boolean> {
  try {
    const session = await root.options.ensureGuestSession?.()
    if (!session) return false
    root.guestOrganizationId = session.organizationId
    forgetViewer(root)
    return true
  } catch (failure) {
    root.report({
      ...toAppletError(failure, 'guest_session_failed'),
      code: 'guest_session_failed',
      where: 'guest.session',
    })
    return false
  }
}

export const startGuestSession = (root: AppletHostRoot): Promise<boolean> => root.guestSession.get()
