/*
 * Binds what blocks ask about the viewer, the organization, display switches, the host's store and
 * image preferences. The host's member comes first. For the user, the session and the organization
 * the fallback follows the slots that a page may set, and redraws when they change; the others
 * fall back to fixed answers.
 */
import { useMemo, useSyncExternalStore } from 'react'
import { bindHostComponent, bindHostHook } from './bind'
import { no, nothing, nothingLater } from './fallbacks'
import { organizationGate, pageViewer } from './page-viewer'

/**
 * The snapshot is the bare id, because `useSyncExternalStore` compares by identity and an object
 * made at each read would redraw without end. The memo then makes one `{ id }` for each id. A null
 * id and an absent viewer both give undefined.
 */
function usePageUser() {
  const id = useSyncExternalStore(
    pageViewer.subscribe,
    () => pageViewer.current()?.userId?.() ?? undefined,
    () => undefined,
  )
  return useMemo(() => (id === undefined ? undefined : { id }), [id])
}

const usePageSession = () =>
  useSyncExternalStore(
    pageViewer.subscribe,
    () => pageViewer.current()?.hasSession() === true,
    () => false,
  )

const usePageOrganization = () =>
  useSyncExternalStore(
    organizationGate.subscribe,
    () => organizationGate.current()?.activeId() ?? undefined,
    () => undefined,
  )

/**
 * Given as `quietWhen`: once the page has set its slot, the fallback has a real source, and the
 * host's lack is no news.
 */
const hasPageViewer = () => pageViewer.current() !== undefined
const hasOrganizationGate = () => organizationGate.current() !== undefined

export const useHostUser = bindHostHook('useHostUser', usePageUser, 'no signed-in user is known', hasPageViewer)
export const useIsAuthenticated = bindHostHook(
  'useIsAuthenticated',
  usePageSession,
  'the viewer is treated as signed out',
  hasPageViewer,
)
export const useActiveOrganizationId = bindHostHook(
  'useActiveOrganizationId',
  usePageOrganization,
  'no organization is active',
  hasOrganizationGate,
)

export const useIsAdminDebugger = bindHostHook('useIsAdminDebugger', no, 'admin diagnostics are off')
export const useAdminDebugMode = bindHostHook('useAdminDebugMode', no, 'the admin debug switch is off')

/**
 * Gives the action back, as a plain store's dispatch does, so code that uses the result goes on
 * working.
 */
const dispatchNowhere = (action: unknown) => action
const NO_STATE = Object.freeze({})
const emptyState = () => NO_STATE
export const useHostDispatch = bindHostHook('useHostDispatch', () => dispatchNowhere, 'actions dispatch nowhere')
export const useHostGetState = bindHostHook('useHostGetState', () => emptyState, 'actions read an empty host state')

export const useHideReasoning = bindHostHook('useHideReasoning', no, 'reasoning is shown')
export const useHideToolResults = bindHostHook('useHideToolResults', no, 'tool results are shown')
export const useMachineFramesVisible = bindHostHook('useMachineFramesVisible', no, 'machine frames are hidden')

/**
 * Without the host this resolves to undefined and doesn't reject, and the check below it answers
 * false, so nothing is taken for a cancelled choice.
 */
export const ensureOrganizationContext = bindHostHook(
  'ensureOrganizationContext',
  nothingLater,
  'no organization can be chosen',
)
export const isOrganizationSelectionCancelled = bindHostHook(
  'isOrganizationSelectionCancelled',
  no,
  'no organization can be chosen',
)
export const OpenDestinationDialog = bindHostComponent('OpenDestinationDialog', undefined, 'no destination dialog')

const NOBODY = Object.freeze({ organizationId: null, userId: null })
const NOT_SAVED = Object.freeze({ ok: false, reason: 'This app does not save image preferences.' })
export const useImageKnob = bindHostHook('useImageKnob', nothing, 'remote images follow the default policy')
export const imageKnobPrincipals = bindHostHook('imageKnobPrincipals', () => NOBODY, 'no one can trust an image host')
export const setImageKnobMapEntry = bindHostHook(
  'setImageKnobMapEntry',
  () => Promise.resolve(NOT_SAVED),
  'image preferences are not saved',
)
