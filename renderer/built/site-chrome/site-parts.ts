import type { StoredPageNode } from '@quendal/code-runtime/stored-page'
import type { Stored } from '@quendal/data/stored-values'
import type { GlyphProps } from '@quendal/icons/glyphs'
import type { ComponentType, ReactElement, ReactNode } from 'react'
import type { KpiBoardData } from '../site-data/kpi-board'
import type { PageFile } from '../site-model/templates'

/** What the parts of a site that read the platform are drawn from. A page has those that the person may use there. */
export interface SiteIslands {
  readonly organizationId: string
  readonly signIn?: SignInIsland | null
  readonly statusReference?: string | null
  readonly requestAccess?: RequestAccessIsland | null
  readonly profileHref?: string | null
  readonly kpis?: { readonly kpis: KpiBoardData; readonly linkBase: string; readonly admin: boolean } | null
  readonly yourPortal?: ReactElement | null
  /** The company's time zone. */
  readonly zone?: string | null
}

interface SignInIsland {
  readonly oneTapHref: string | null
  readonly loginHref: string
  readonly slug: string
  readonly notice: string | null
}

interface RequestAccessIsland {
  readonly sectionId: string
  readonly title: string
  readonly organization: string
  readonly portalId: string | null
}

/** The browser code of a file, with what it needs to run. */
interface ClientFile {
  readonly frameModule: { readonly body: string; readonly parts: string }
  readonly data: Stored
  readonly origin: string
  readonly editor: boolean
  readonly signOut: { readonly slug: string; readonly redirectTo: string } | null
}

/** What a page lends to the stored files that it draws. What is missing is left out, or a note says so. */
export interface SiteParts {
  icon?(name: string): ComponentType<Pick<GlyphProps, 'className' | 'size' | 'style'>> | undefined
  /** Stands before the addresses of pictures that begin at the top of the site. */
  assetOrigin?: string
  kpiBoard?: ComponentType<NonNullable<SiteIslands['kpis']>>
  reportError?(error: Error): void
  /** The address of the page on the company's web site, where its forms can be sent. */
  websitePage?(): string
  /** Whether a link with this address leads out of the application, into the system's browser. */
  opensBrowser?(address: string): boolean
  /** Stands before the account menu. */
  accountCorner?: ReactElement
  clientIsland?: ComponentType<{
    part: string
    props: Stored
    flat: { readonly props: Stored; readonly kids: readonly StoredPageNode[] }
    children?: ReactNode
  }>
  clientFile?: ComponentType<{ file: ClientFile; children: ReactNode }>
  htmlFrame?: ComponentType<{ fileId: string; html: string; title: string; full: boolean }>
  sourcePick?: ComponentType<{ file: PageFile }>
  signInNotice?: ComponentType<{ notice: string }>
  oneTap?: ComponentType<{ href: string }>
  signInForm?: ComponentType<{ slug: string }>
  statusLookup?: ComponentType<{ organizationId: string; reference: string | null; heading: null }>
  requestAccess?: ComponentType<RequestAccessIsland & { organizationId: string }>
  myDay?: ComponentType<{
    className?: string
    known: boolean
    organizationId: string
    zone: string | null
    signInHref: string
  }>
  themeToggle?: ComponentType
  signOut?: ComponentType<{ slug: string; redirectTo: string }>
}
