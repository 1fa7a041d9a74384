import { createStore } from '@quendal/kit/listeners'
import { type ComponentType, useSyncExternalStore } from 'react'

/** A counter that components follow. */
export interface RevisionStore {
  bump(): void
  read(): number
  subscribe(listener: () => void): () => void
  useRevision(): number
}

export function createRevisionStore(): RevisionStore {
  const { subscribe, get: read, set } = createStore(0, '[rich-content] a listener of a revision threw')
  return {
    read,
    subscribe,
    bump: () => set(read() + 1),
    useRevision: () => useSyncExternalStore(subscribe, read, read),
  }
}

/** The component, mounted afresh whenever its key changes. `keyOf` may use hooks. */
export function withKeyedOn<Props extends object>(
  Component: ComponentType<Props>,
  keyOf: (props: Props) => string | number,
): ComponentType<Props> {
  const Keyed: ComponentType<Props> = (props) => <Component key={keyOf(props)} {...props} />
  Keyed.displayName = `withKeyedOn(${Component.displayName || Component.name || 'Component'})`
  return Keyed
}

export const withRevisionKey = <Props extends object>(Component: ComponentType<Props>, store: RevisionStore) =>
  withKeyedOn(Component, store.useRevision)
