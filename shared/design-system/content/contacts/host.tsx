import type { Word } from '@quendal/design-system/attributes'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useMemo } from 'react'

export interface AddressCheck {
  readonly status: Word<'verified' | 'partial' | 'unknown'>
  /** The address as the checker writes it. */
  readonly formatted?: string
}

export interface WebSearchSnapshot {
  readonly phase: Word<'searching' | 'ready' | 'empty' | 'error'>
  /** How many results there are. */
  readonly count: number | null
  /** An answer is being written. */
  readonly answering?: boolean
  readonly answer?: string
}

export interface WebSearchStore {
  get(): WebSearchSnapshot
  /** Answers how to stop listening. */
  subscribe(listener: () => void): () => void
}

/** What an app can do about a contact value. Each is optional: the values do without. */
export interface ContactValuesHost {
  readonly validateAddress?: (address: string) => Promise<AddressCheck>
  /** Opens the app's own search. */
  readonly searchWeb?: (query: string) => unknown
  /** Starts a search whose state and answer show in the card. */
  readonly prefetchWebSearch?: (query: string) => WebSearchStore
}

const HostContext = sharedContext<ContactValuesHost>('@quendal/design-system/contact-values-host', {})

export const useContactValuesHost = (): ContactValuesHost => use(HostContext)

export function ContactValuesHostProvider(props: ContactValuesHost & { children?: ReactNode }) {
  const { validateAddress, searchWeb, prefetchWebSearch, children } = props
  const host = useMemo(
    () => ({ validateAddress, searchWeb, prefetchWebSearch }),
    [validateAddress, searchWeb, prefetchWebSearch],
  )
  return <HostContext value={host}>{children}</HostContext>
}
