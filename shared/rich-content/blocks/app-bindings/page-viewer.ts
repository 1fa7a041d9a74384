// A page may say who is signed in without registering anything with rich content. It sets these slots, and calls what
// is in the `rebound` ones whenever it has set them anew.

import { globalSlot } from '@quendal/kit/global-slot'

type Stop = () => void

interface PageViewer {
  hasSession(): boolean
  userId?(): string | null | undefined
  subscribe(listener: () => void): Stop
}

interface OrganizationGate {
  activeId(): string | null | undefined
  subscribe?(listener: () => void): Stop
}

function pageBinding<Binding extends { subscribe?(listener: () => void): Stop }>(name: string) {
  const slot = Symbol.for(`quendal.api.${name}.binding`)
  const rebound = () => globalSlot(`quendal.api.${name}.rebound`, () => new Set<() => void>())
  const current = () => (globalThis as { [slot: symbol]: Binding | null | undefined })[slot] ?? undefined

  function subscribe(listener: () => void): Stop {
    let stop = current()?.subscribe?.(listener)
    function follow() {
      stop?.()
      stop = current()?.subscribe?.(listener)
      listener()
    }
    rebound().add(follow)
    return () => {
      rebound().delete(follow)
      stop?.()
    }
  }
  return { current, subscribe }
}

export const pageViewer = pageBinding<PageViewer>('page-viewer')
export const organizationGate = pageBinding<OrganizationGate>('organization-gate')
