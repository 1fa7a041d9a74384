import { globalSlot } from '@quendal/kit/global-slot'

// Who looks at this page, and in which organization. The page's connection fills this in; until then all is null.

interface PageViewer {
  userId(): string | null
  hasSession(): boolean
}

interface OrganizationGate {
  activeId(): string | null
}

const viewerSlot = () => globalSlot<Partial<PageViewer>>('quendal.api.page-viewer.binding', () => ({}))
const gateSlot = () => globalSlot<Partial<OrganizationGate>>('quendal.api.organization-gate.binding', () => ({}))

export function bindPageViewer(viewer: PageViewer): void {
  Object.assign(viewerSlot(), viewer)
}

export function bindOrganizationGate(gate: OrganizationGate): void {
  Object.assign(gateSlot(), gate)
}

export function readPageBindings() {
  return {
    person: viewerSlot().userId?.() ?? null,
    /** Null while nobody can tell. */
    isSignedIn: viewerSlot().hasSession?.() ?? null,
    organization: gateSlot().activeId?.() ?? null,
  }
}
