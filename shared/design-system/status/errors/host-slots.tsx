// How a host adds to every error view without the design system knowing it.

import type { Word } from '@quendal/design-system/attributes'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { sharedContext } from '@quendal/kit/shared-context'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { type ComponentType, type ReactNode, useContext } from 'react'

/** What the host's error actions are told of a failure. Only the fields that the caller gave are present. */
export interface ErrorFacts {
  message?: string
  title?: string
  error?: unknown
  /** What was being done, in words. */
  operation?: string
  records?: unknown
  unsavedInput?: unknown
  /** Which view reports. */
  origin?: string
  details?: unknown
  code?: string | number
  status?: number
  calls?: unknown
  /** Where the failure is shown. */
  source?: string
  state?: Word<'signed-out' | 'guidance'>
}

export interface ErrorCardMenus {
  readonly Button: ComponentType<{ title: string; text: string; className?: string }>
  readonly Boundary: ComponentType<{ title: string; text: string; children: ReactNode }>
}

type RenderErrorActions = (facts: ErrorFacts) => ReactNode

const ActionsContext = sharedContext<RenderErrorActions | null>('@quendal/design-system/error-actions', null)
const CardMenusContext = sharedContext<ErrorCardMenus | null>('@quendal/design-system/error-card-menus', null)
const RawDetailContext = sharedContext('@quendal/design-system/error-raw-detail', false)

export function ErrorActionsProvider({ render, children }: { render: RenderErrorActions | null; children: ReactNode }) {
  return <ActionsContext value={render}>{children}</ActionsContext>
}

export function ErrorCardMenusProvider({ menus, children }: { menus: ErrorCardMenus | null; children: ReactNode }) {
  return <CardMenusContext value={menus}>{children}</CardMenusContext>
}

export function ErrorRawDetailProvider({ allowed, children }: { allowed: boolean; children: ReactNode }) {
  return <RawDetailContext value={allowed}>{children}</RawDetailContext>
}

export const useErrorActions = () => useContext(ActionsContext)
export const useErrorCardMenus = () => useContext(CardMenusContext)
export const useErrorRawDetailAllowed = () => useContext(RawDetailContext)

function HostActions({ render, facts }: { render: RenderErrorActions; facts: ErrorFacts }) {
  return render(facts)
}

/** Whatever the host registered for these facts, such as a way to report the failure. */
export function ErrorActions(facts: ErrorFacts) {
  const render = useErrorActions()
  if (!render) return null
  return (
    <HostBoundary what="error actions">
      <HostActions render={render} facts={withoutUndefined({ ...facts })} />
    </HostBoundary>
  )
}
