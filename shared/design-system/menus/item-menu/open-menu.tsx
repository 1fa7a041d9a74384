import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { runReported } from '@quendal/design-system/press/run-reported'
import { Component, type ReactNode, useEffect, useState } from 'react'
import { type ItemMenuConfig, isLazyMenuPart, resolveThunk, type Thunk } from './entries'

export function tellMenuFailure(error: unknown): void {
  void runReported(() => Promise.reject(error))
}

class FailureBoundary extends Component<{ close(): void; children: ReactNode }, { failed: boolean }> {
  override state = { failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override componentDidCatch(error: unknown): void {
    tellMenuFailure(error)
    this.props.close()
  }

  override render(): ReactNode {
    return this.state.failed ? null : this.props.children
  }
}

/** Whether the part is there; it is loaded when it is not. A failed load is thrown, and so closes the menu. */
export function useLoaded(part: { load(): Promise<unknown>; ready(): boolean } | undefined): boolean {
  const [outcome, setOutcome] = useState<'loaded' | { error: unknown }>()
  const latestPart = useLatestRef(part)
  const ready = outcome === 'loaded' || (part?.ready() ?? true)
  useEffect(() => {
    if (ready) return
    latestPart.current?.load().then(
      () => setOutcome('loaded'),
      (error: unknown) => setOutcome({ error }),
    )
  }, [ready, latestPart])
  if (typeof outcome === 'object') throw outcome.error
  return ready
}

interface OpenMenuProps {
  config: Thunk<ItemMenuConfig>
  close(): void
  children(config: ItemMenuConfig): ReactNode
}

function Resolved({ config, children: draw }: OpenMenuProps) {
  return useLoaded(isLazyMenuPart(config) ? config : undefined) ? draw(resolveThunk(config)) : null
}

/** One opening. It reads the config, and whatever of the caller's throws closes the menu with a notice. */
export function OpenMenu(props: OpenMenuProps) {
  return (
    <FailureBoundary close={props.close}>
      <Resolved {...props} />
    </FailureBoundary>
  )
}
