// What the parts that serve a framed page know of its applet, of the page around it, and of the person in front of it.
import type { AppletChannel, AppletRecord, FrameOptions, JobRunKeeper } from '@quendal/applets/contract'
import type { PlaceLink } from './links/place-link'
import type { PageVisit } from './visit'

export interface AppletPageData {
  readonly channel: AppletChannel
  readonly record: AppletRecord
  readonly jobRuns?: JobRunKeeper
  /** False when somebody else pays for runs. */
  readonly viewerPays?: boolean
  readonly confirmSpend?: FrameOptions['confirmSpend']
  /** The name of one of the person's organizations; without an id, of the one that they work in. */
  organizationName?(organizationId?: string): string | undefined
}

interface FilePick {
  readonly multiple: boolean
  /** As the `accept` of a file field. */
  readonly accept?: string
  /** The organization that the files will belong to. */
  readonly organizationId: string | null
}

/** What the page around can do for a framed page. What is missing is refused with a sentence. */
export interface PageSurroundings extends Pick<FrameOptions, 'sendLead' | 'leadMissing'> {
  openApp?(link: PlaceLink): unknown
  /** Has the person choose files, and answers their ids. */
  pickFiles?(pick: FilePick): Promise<readonly string[]>
}

export interface PageCallContext {
  readonly data: AppletPageData
  readonly surroundings: PageSurroundings
  readonly visit: PageVisit
}
