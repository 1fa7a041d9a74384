import type { SiteIslands, SiteParts } from './site-parts'

export type FileRole = 'header' | 'footer' | 'page'

/** The site data, as far as files are drawn with it beyond what their own code reads. */
export interface SiteDataForFiles {
  readonly nav?: unknown
  readonly signIn?: unknown
  readonly viewer?: unknown
}

export interface DrawnViewer {
  readonly signedIn: boolean
  readonly related: boolean
  readonly email: string | null
  readonly avatarUrl: string | null
  readonly accountHref: string | null
  readonly homeHref: string | null
  readonly homeLabel: string | null
}

/** What the nodes of one stored file are drawn with. */
export interface DrawContext {
  readonly editor: boolean
  /** The company's. */
  readonly slug: string
  readonly homeHref: string
  readonly signInHref: string
  readonly viewer: DrawnViewer
  readonly islands: SiteIslands | null
  /** Why the person is asked to sign in. */
  readonly notice: string | null
  readonly parts: SiteParts
  /** The lines of this drawing's faults. */
  readonly errors: string[]
}
