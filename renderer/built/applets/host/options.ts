import type { AppletReport, AppletRoute } from '@quendal/applets/contract'
import type { HostClient } from '@quendal/data/connection/host-clients'
import type { EntityRealtime } from '@quendal/data/entity'
import type { RecordsRealtime } from '@quendal/records/client/config'
import type { StoreResponse } from '@quendal/records/doors/data-source'
import type { ActionRunner, AgentsClient, LiveValuesSource, PageValues, SurfaceActionPorts } from './ports'

export interface HostNavigation {
  go(path: string): void | Promise<void>
  current(): AppletRoute | Promise<AppletRoute>
  subscribe?(listener: (route: AppletRoute) => void): () => void
}

/** Reads that the page has begun before it had a host. They serve one person's first look at one applet. */
export interface PreparedReads {
  readonly appletId: string
  readonly userId: string
  /** What `app.applet_visitor_tables` answers. */
  readonly visitorTables?: PromiseLike<StoreResponse>
  readonly bundles: readonly {
    readonly organizationId: string
    readonly tableId: string
    readonly answer: PromiseLike<StoreResponse>
  }[]
}

/** How many rows a guest has saved, and how many they may save. */
export interface GuestSaveStatus {
  readonly saved: number
  readonly ceiling: number
}

export interface AppletHostOptions {
  readonly appletId: string
  readonly client: HostClient
  readonly agents: AgentsClient
  /** Asked anew each time, since people switch. */
  activeOrganizationId?(): string | null
  /** Asks the person. Null when they choose none. */
  resolveOrganization?(): Promise<string | null>
  ensureGuestSession?(): Promise<{ readonly organizationId: string | null } | null | undefined>
  readonly nav: HostNavigation
  reportError(report: AppletReport): void
  readonly records?: {
    readonly realtime?: RecordsRealtime
    readonly entityRealtime?: EntityRealtime
    /** Doors that the store has although the generated list lacks them. */
    readonly knownDoors?: readonly string[]
  }
  readonly surfaces?: {
    readonly live?: LiveValuesSource
    readonly maxDepth?: number
  } & Pick<SurfaceActionPorts, 'serverActions' | 'approvals' | 'door'>
  /** Runs actions that no surface has to declare. Without it, sources of saved answers stay closed. */
  readonly kindSourceTables?: ActionRunner
  readonly pageValues?: PageValues
  /** The applet's row of `app.definition`, when the page has it already. */
  readonly definition?: unknown
  readonly preparedReads?: PreparedReads
  /** The person uses the applet's own tables, also in an organization of somebody else. */
  readonly viewerOwnTables?: boolean
  onGuestSaved?(status: GuestSaveStatus): void
  /** The listener is told the organization whose working hours were saved. */
  businessZoneSaves?(listener: (organizationId: string) => void): () => void
}
