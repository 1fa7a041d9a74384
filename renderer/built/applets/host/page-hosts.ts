// The hosts of a page, as their own parts see them. Whoever makes a host imports those parts, so this file imports none
// of them.
import type { AppletChannel, AppletReport, AppletResult, AppletViewer } from '@quendal/applets/contract'
import type { Db } from '@quendal/data/connection/db'
import type { DataPortRow, EntityRealtime } from '@quendal/data/entity'
import type { Listeners } from '@quendal/kit/listeners'
import type { RecordsClient } from '@quendal/records/client'
import type { KeptAttempt } from './kept-attempt'
import type { AppletHostOptions } from './options'
import type { SurfaceController } from './ports'

/** A channel with what the page and the other hosts need of it. Applets see only the channel. */
export interface AppletHost extends AppletChannel {
  readonly surface: SurfaceController
  readonly surfaceName: string
  /** False when nobody listens. */
  emit(stream: string, payload: unknown): boolean
  hasSubscriber(stream: string): boolean
  /** The next call finds out anew where the data lies. */
  resetData(): void
  forHost(hostId: string): AppletHost | null
  dispose(): void
}

/** The part of a host that its actions use. */
export type ActingHost = Pick<AppletHost, 'appletId' | 'hostId' | 'emit' | 'nav' | 'data' | 'intelligence'>

/** The viewer without the organization in which they work, which changes while the page is open. */
export interface KnownViewer extends Omit<AppletViewer, 'activeOrganizationId' | 'unsure'> {
  /** False when a part could not be read. */
  readonly isWhole: boolean
}

/** What a write has changed: the records behind a source, however many aliases show them. */
export interface OwnWrite {
  /** Names the table or the type of records. */
  readonly target: string
  /** Null when it is not known which. */
  readonly ids: readonly string[] | null
  /** As the write has answered them, so that nobody has to read them again for it. */
  readonly rows?: readonly DataPortRow[]
}

/** What all hosts of a page share. */
export interface AppletHostRoot {
  readonly options: AppletHostOptions
  readonly db: Db
  /** The live hosts, by their ids, in the order in which they were made. */
  readonly hosts: Map<string, AppletHost>
  /** The runs of page actions that wait for their pages. */
  readonly pending: Map<string, (result: AppletResult) => void>
  /** Told of every write that an applet has made, also by another host of the page. */
  readonly ownWrites: Listeners<[OwnWrite]>
  readonly knownViewer: KeptAttempt<KnownViewer>
  readonly recordsClient: KeptAttempt<RecordsClient>
  /** True once there is a guest session, which then lasts as long as the page. */
  readonly guestSession: KeptAttempt<boolean>
  guestOrganizationId: string | null
  guestOpenReported: boolean
  entityRealtime(): EntityRealtime
  mintId(prefix: string): string
  /** A failing reporter costs nobody anything. */
  report(report: AppletReport): void
  /** Ends all that the page's hosts have together. */
  close(): void
}
