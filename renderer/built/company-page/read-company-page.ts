import {
  createDb,
  createPageTokenClient,
  type Db,
  PAGE_DATABASE_ADDRESS,
  PAGE_PUBLISHABLE_KEY,
  type TokenClient,
  tokenClaims,
} from '@quendal/data'
import { filledOr, recordOf, textOr } from '@quendal/data/stored-values'
import type { OwnPortalRead } from '../portal/own-portals/read-own-portals'
import type { ClientPartsOptions } from '../portal/parts-provider'
import type { SiteIslands } from '../site-chrome'
import { EMPTY_OFFER } from '../site-data/company-facts'
import type { OrgSpaceAsker } from '../site-data/org-space-reads'
import { type PortalLook, portalLook } from '../site-data/portal-look'
import { pageUsesComponent, pageUsesHook, readSitePageParts } from '../site-data/site-page-parts'
import { buildSiteData, type SiteData } from '../site-data/site-record/site-data'
import { buildSiteRecord, type SiteRecord } from '../site-data/site-record/site-record'
import type { FrameMenu } from '../site-model/frames'
import { type MenuPlace, menuOverSections, placeInMenu } from '../site-model/menus'
import { emptyStarters, isLiveHomeSection } from '../site-model/navigation'
import { companySiteAddress, pathsOnWebsite } from '../site-model/on-website'
import { pageKeyOfSection } from '../site-model/page-keys'
import { SCREEN_KEYS } from '../site-model/screens'
import { placementPath } from '../site-model/sections'
import { readSiteFiles, type SiteFiles } from '../site-model/site-files'
import { SITE_ORIGIN, signInAddressFor } from '../site-model/site-path'
import type { PageFile } from '../site-model/templates'
import { createTemplateLoader, type TemplateLoader } from '../templates'
import { readClientPortals } from './client-portals'
import { type Destination, findDestination, type SiteCompany } from './destination'
import { partsProvider } from './parts-provider'
import { placedItems } from './placed-items'
import { readSurroundings, type Surroundings } from './surroundings'

const PORTAL_PATH = '/portal'
const BILLS_PATH = '/portal/billing'

export interface CompanyPageRead {
  readonly slug: string
  readonly look: PortalLook
  readonly files: SiteFiles
  readonly menu: FrameMenu | null
  readonly currentId: MenuPlace['currentId']
  readonly crumbs: MenuPlace['crumbs'] | null
  /** Null when the person gets no page; `refusal` then says why, or `website` where it is. */
  readonly page: PageFile | null
  readonly refusal: string | null
  readonly website: { readonly title: string; readonly address: string } | null
  /** The paths of the site that only the company's web site can show. */
  readonly onWebsite: ReadonlySet<string>
  readonly data: SiteData
  readonly islands: SiteIslands
  /** The person's own portals with the company. */
  readonly herPortals: readonly OwnPortalRead[] | null
  /** Of their portals, the page shows what they owe alone. */
  readonly onlyBills: boolean
  /** This is the portal's first page. */
  readonly portalRoot: boolean
}

interface RefusedRead {
  readonly refused: string
}

const NOT_FOUND: RefusedRead = { refused: "This company's page could not be found." }

let pageTemplates: TemplateLoader | undefined

/** One for the page's life, so that each template is read once. The files lie beside the page's own. */
const templatesBesidePage = () => (pageTemplates ??= createTemplateLoader(new URL('.', location.href).href))

const visitorsConnection = () =>
  createDb({
    client: createPageTokenClient({
      url: PAGE_DATABASE_ADDRESS,
      publishableKey: PAGE_PUBLISHABLE_KEY,
      session: async () => '',
    }),
  })

/** Reads one page of a company's site for the person whom the token names. */
export async function readCompanyPage(
  client: TokenClient,
  accessToken: string,
  company: SiteCompany,
  path: string,
  templates: Pick<TemplateLoader, 'row' | 'follower'> = templatesBesidePage(),
): Promise<CompanyPageRead | RefusedRead> {
  const { slug } = company
  const db = createDb({ client })
  const asker: OrgSpaceAsker = { asker: db, stranger: visitorsConnection }
  const destination = await findDestination(asker, company, path)
  if (!destination) return NOT_FOUND

  const [around, followedTemplateKey] = await Promise.all([
    readSurroundings(asker, slug, path, destination),
    templates.follower(),
  ])
  const files = await readSiteFiles(around.source, path, {
    platformFile: (key) => templates.row(key),
    followedTemplateKey,
    currentRow: (file) => file,
    screenKeys: SCREEN_KEYS,
  })
  if (!files) return NOT_FOUND

  const { organizationId, refusal, sectionPath, resolution } = destination
  const zone = around.facts?.zone ?? null
  const look = portalLook(around.look, files.assets.name ?? slug)
  const claims = tokenClaims(accessToken)
  const site = siteRecordOf({ destination, around, files, look, claims, path })
  const onWebsite = pathsOnWebsite(destination.sections, around.menu)
  const onlyBills = sectionPath === BILLS_PATH
  const common = { slug, look, files, refusal, onWebsite, onlyBills }
  if (refusal) {
    return {
      ...common,
      menu: null,
      currentId: null,
      crumbs: null,
      page: null,
      website: null,
      data: buildSiteData(site, SITE_ORIGIN),
      islands: { organizationId, kpis: null, zone },
      herPortals: null,
      portalRoot: false,
    }
  }

  const chosen = fileOrTemplateOf(destination, files)
  const page = typeof chosen === 'string' ? await templates.row(followedTemplateKey(chosen)) : chosen
  const portalRoot = !destination.screen && sectionPath === PORTAL_PATH && !resolution?.rest
  const person = { userId: filledOr(claims?.sub, null), zone, book: site.booking?.path ?? null }
  const [parts, herPortals] = await Promise.all([
    destination.screen ? null : readParts(db, files, page, person),
    (portalRoot || onlyBills) && pageUsesComponent(page.compiled, 'YourPortal')
      ? readClientPortals(db, destination, zone, onlyBills)
      : null,
  ])
  const menu = around.menu && menuOverSections(around.menu, destination.sections)
  const isOnWebsite = !destination.screen && !files.page && onWebsite.has(path)
  const title = resolution?.placement?.title ?? look.name
  // A page that lists what its section holds needs no menu of the same beside it.
  const listsItself = resolution?.section?.path === path && pageUsesHook(page.compiled, 'placed')
  return {
    ...common,
    menu: listsItself ? null : menu,
    ...placeOf(destination, around, menu, path),
    page: isOnWebsite ? null : page,
    website: isOnWebsite ? { title, address: companySiteAddress(slug, path) } : null,
    data: buildSiteData({ ...site, parts, placed: placedItems(resolution) }, SITE_ORIGIN),
    islands: {
      organizationId,
      kpis: parts?.kpis ? { kpis: parts.kpis, linkBase: '', admin: parts.admin === true } : null,
      zone,
    },
    herPortals,
    portalRoot,
  }
}

interface SiteInputs {
  readonly destination: Destination
  readonly around: Surroundings
  readonly files: SiteFiles
  readonly look: PortalLook
  readonly claims: ReturnType<typeof tokenClaims>
  readonly path: string
}

function siteRecordOf({ destination, around, files, look, claims, path }: SiteInputs): SiteRecord {
  const { organizationId, sections, resolution, screen, sectionPath } = destination
  const { avatar_url, picture } = recordOf(claims?.user_metadata)
  return buildSiteRecord({
    look,
    base: '',
    sections,
    namedPath: screen ? null : (resolution?.section?.path ?? null),
    sectionPath,
    resolution,
    liveHome: around.home.filter(isLiveHomeSection),
    emptyStarters: emptyStarters(around.starters),
    viewer: {
      email: textOr(claims?.email, null),
      avatarUrl: [avatar_url, picture].find(isSecureAddress) ?? null,
    },
    portal: false,
    openedAsApp: true,
    signInHref: signInAddressFor(path),
    homeMenu: around.homeMenu && menuOverSections(around.homeMenu, sections),
    facts: around.facts?.footer ?? null,
    offer: around.facts?.offer ?? EMPTY_OFFER,
    files: { madeWithShown: files.madeWithShown, screens: files.screens, logoUrl: files.assets.logoUrl },
    organizationId,
    zone: around.facts?.zone ?? null,
  })
}

const isSecureAddress = (value: unknown): value is string => typeof value === 'string' && value.startsWith('https://')

/**
 * The company's own file, or the key of the platform's page. A template that the company has left as it was is drawn in
 * its newest form, not from the company's copy.
 */
function fileOrTemplateOf({ screen, resolution }: Destination, files: SiteFiles): PageFile | string {
  if (screen) return files.screens[screen] ?? screen
  if (files.page && !files.pageIsStandardTemplate) return files.page
  return pageKeyOfSection(resolution?.section?.path ?? null)
}

function placeOf(
  { sections, resolution, plan }: Destination,
  around: Surroundings,
  menu: FrameMenu | null,
  path: string,
) {
  const section = resolution?.section
  const { placement } = plan
  const isAtSection = section?.path === path && placement !== null
  return placeInMenu({
    menu,
    sections,
    resolution,
    placement,
    frame: around.frame,
    path: isAtSection ? placementPath(section, placement) : path,
  })
}

function readParts(db: Db, { organizationId, pageId }: SiteFiles, { compiled }: PageFile, person: ClientPartsOptions) {
  const request = { organizationId, compiled, pageId, signedIn: true, userId: person.userId }
  return readSitePageParts(() => db, request, partsProvider(db, person))
}
