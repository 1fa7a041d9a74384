/*
 * Gathers what was read of a company's site into one flat record, from which the site data is then
 * made. The builder fills in what holds for the page as a whole and settles what the reads leave
 * open, such as the label of the current page. It leaves the parts null and the placed items,
 * sign-in step, form and team absent. Whoever draws a page that needs them lays them over the
 * finished record.
 */
import { findDailyClose } from '../../site-model/daily-close'
import type { FrameMenu } from '../../site-model/frames'
import {
  isRelatedToCompany,
  type ResolvedSection,
  type SiteNavigation,
  type SiteNavLink,
  sectionLine,
  siteNavigation,
} from '../../site-model/navigation'
import { isOwnWorkspaceApp, WORKSPACE_APP_KEYS, type WorkspaceAppKey } from '../../site-model/screens'
import type { SectionResolution } from '../../site-model/section-resolution'
import type { Section } from '../../site-model/sections'
import type { SiteFiles } from '../../site-model/site-files'
import type { CompanyFooter, CompanyOffer, FactLink } from '../company-facts'
import type { PlacedItem } from '../org-identity'
import type { PortalLook } from '../portal-look'
import type { SitePageParts } from '../site-page-parts'

/**
 * A viewer can be present without an email; the site data then treats them as signed out.
 */
interface SiteViewer {
  readonly email: string | null
  readonly avatarUrl: string | null
}

/** What was read of a company's site, for one page of it. */
export interface SiteReads {
  readonly look: PortalLook
  /** Stands before the site's own paths. */
  readonly base: string
  readonly sections: readonly Section[]
  /** The section that was asked for. */
  readonly namedPath: string | null
  /** The section that is shown. */
  readonly sectionPath: string
  /**
   * Null is allowed: the page is then named after the company and is not a sign-in screen.
   */
  readonly resolution: SectionResolution | null
  /**
   * Sections paired with what they answered; they become the public sections and also inform the
   * navigation.
   */
  readonly liveHome: readonly ResolvedSection[]
  /**
   * Paths that go to the navigation and are listed in the record as withheld.
   */
  readonly emptyStarters: ReadonlySet<string>
  readonly viewer: SiteViewer | null
  /** The site has a client portal to sign in to. */
  readonly portal: boolean
  readonly openedAsApp: boolean
  readonly signInHref: string
  /**
   * Only the items at the top of this menu are used.
   */
  readonly homeMenu: Pick<FrameMenu, 'items'> | null
  readonly facts: CompanyFooter | null
  readonly offer: CompanyOffer
  /**
   * The screens decide which of the platform's apps the site draws itself.
   */
  readonly files: Pick<SiteFiles, 'madeWithShown' | 'screens'> & { readonly logoUrl: string | null }
  readonly organizationId: string
  /**
   * With null, times are shown as days alone.
   */
  readonly zone: string | null
}

/**
 * The line under a section's label, null when there is nothing to say of it.
 */
interface PublicSection extends SiteNavLink {
  readonly line: string | null
}

interface ShownTeam {
  readonly name: string
  readonly description?: string | null
  readonly members: number
  readonly path: string
  readonly isAdmin?: boolean
}

/**
 * Every field may be missing, because the form's view has a fallback for each of them.
 */
interface ShownForm {
  readonly title?: string | null
  readonly path?: string | null
  /** Of what was sent with it. */
  readonly reference?: string | null
  readonly account?: { readonly selfSignup: boolean; readonly portalSlug: string | null } | null
}

/**
 * What is left out gets the usual words of the sign-in page.
 */
interface SignInStep {
  readonly step?: string
  readonly title?: string
  readonly line?: string
  readonly notice?: string | null
}

/** Everything that a company's pages are told of, before it takes the form that their code reads. */
export interface SiteRecord {
  readonly look: PortalLook
  readonly base: string
  readonly nav: SiteNavigation
  /**
   * The same paths that the navigation was told are empty starters, as a list.
   */
  readonly withheldAddresses: readonly string[]
  readonly viewerEmail: string | null
  readonly viewerAvatarUrl: string | null
  readonly portal: boolean
  readonly relatedToCompany: boolean
  readonly signInHref: string
  readonly authScreen: boolean
  /**
   * These paths do not have the base in front yet; it is added when the site data is made.
   */
  readonly menuPages: readonly SiteNavLink[]
  readonly publicSections: readonly PublicSection[]
  readonly contact: CompanyFooter['contact']
  readonly booking: CompanyOffer['booking']
  readonly services: CompanyOffer['services']
  readonly links: readonly FactLink[]
  readonly website: string | null
  readonly webAddress: FactLink | null
  readonly madeWithShown: boolean
  readonly here: { readonly label: string; readonly path: string }
  readonly logoUrl: string | null
  readonly organizationId: string
  /** The platform's apps that the site draws itself. */
  readonly ownModules: readonly WorkspaceAppKey[]
  /**
   * Null when the sections hold no daily close, and then no link to it is made.
   */
  readonly dailyClosePath: string | null
  readonly openedAsApp: boolean
  readonly zone: string | null
  /** What the page's own code asks for; null when nothing of it may be shown. */
  readonly parts: SitePageParts | null
  /**
   * This and the fields after it are not set by buildSiteRecord.
   */
  readonly placed?: readonly Pick<PlacedItem, 'title' | 'path' | 'kind' | 'summary' | 'updatedAt'>[]
  readonly signIn?: SignInStep
  readonly form?: ShownForm
  readonly team?: ShownTeam
}

export function buildSiteRecord(reads: SiteReads): SiteRecord {
  const { look, sections, namedPath, sectionPath, resolution, liveHome, emptyStarters, viewer, facts, offer, files } =
    reads
  // Marks links as current by the section that was asked for, while the label and path of the page
  // below follow the one that is shown. The two can differ.
  const isNamed = (path: string) => path === namedPath
  const liveHomePaths = new Set(liveHome.map(({ section }) => section.path))
  // A relation to the company needs a viewer as well as sections that show it. Menu items at a
  // deeper level and the front page are filtered out. The page is named by its placeholder's
  // title, else its section's label, else the company's name. The parts start as null, so nothing
  // personal appears unless it is added on purpose.
  return {
    look,
    base: reads.base,
    nav: siteNavigation(sections, namedPath, liveHomePaths, emptyStarters),
    withheldAddresses: [...emptyStarters],
    viewerEmail: viewer?.email ?? null,
    viewerAvatarUrl: viewer?.avatarUrl ?? null,
    portal: reads.portal,
    relatedToCompany: viewer !== null && isRelatedToCompany(sections),
    signInHref: reads.signInHref,
    authScreen: resolution?.status === 'auth',
    menuPages: (reads.homeMenu?.items ?? [])
      .filter(({ depth, path }) => depth === 0 && path !== '/')
      .map(({ title, path }) => ({ label: title, path, current: isNamed(path) })),
    publicSections: liveHome.map(({ section: { label, path }, answer: { first_page } }) => ({
      label,
      path,
      current: isNamed(path),
      line: sectionLine(first_page?.purpose ?? first_page?.placeholder?.purpose, label),
    })),
    contact: facts?.contact ?? null,
    booking: offer.booking,
    services: offer.services,
    links: facts?.links ?? [],
    website: facts?.website?.href ?? null,
    webAddress: facts?.address ?? null,
    madeWithShown: files.madeWithShown,
    here: {
      label: resolution?.first_page?.placeholder?.title ?? resolution?.section?.label ?? look.name,
      path: sectionPath,
    },
    logoUrl: files.logoUrl,
    organizationId: reads.organizationId,
    ownModules: WORKSPACE_APP_KEYS.filter((key) => isOwnWorkspaceApp(key, files.screens)),
    dailyClosePath: findDailyClose(sections)?.path ?? null,
    openedAsApp: reads.openedAsApp === true,
    zone: reads.zone,
    parts: null,
  }
}
