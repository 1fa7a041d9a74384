import type { OrvekTransport } from '@quendal/backend/transport'
import type { HostClient } from '@quendal/data/connection/host-clients'
import type { BackendClient } from '@quendal/data/rest/client'
import type { RenderBlockRenderers } from '@quendal/rich-content/html/sandbox/render-blocks/renderers'

/** Whose kinds, tables and records may be drawn. */
export interface ContentHome {
  readonly organizationId: string
  /** The person's other organizations. */
  readonly elsewhere: readonly string[]
}

/** What rich content gets of the page around it. */
export interface ContentPage {
  /** What the page calls itself, as in "can't be shown in Order Desk yet". */
  readonly appName: string
  /** Of the page's connection. */
  readonly client: BackendClient & HostClient
  /** Leads to the agents' service, which makes the tasks that an answer lists. */
  readonly transport: OrvekTransport
  readonly userId: string
  organizationId(): string | null
  /**
   * A framed page could measure by what is drawn for whom its viewer works. So it draws what its own organization has, and
   * what the platform has for all. Without it, whatever the person may see.
   */
  home?(): Promise<ContentHome | undefined>
  /** Opens an address of the web site, or of an applet. Without it, links are followed as they stand. */
  navigate?(address: string): void
  /** What framed pages ask for and only this page can draw, such as applets and runs. */
  readonly renderers?: RenderBlockRenderers
}
