/*
 * Reshapes a site record into the object that the code of stored pages reads. The entry function
 * makes the helpers for addresses once, packs them with the record and the moment into one source,
 * and hands that to a function for each part of the result. None of these changes the record, and
 * apart from that source they share no state, so their order does not matter. When the record has
 * no parts, what is personal comes out as null, false or an empty list, and the general facts of
 * the site remain.
 */
import { ownValue } from '@quendal/kit/own-value'
import { portalPath, sharedFilePath } from '../../portal/portal-paths'
import { companyLinks, webAddressLabel } from '../../site-model/company-links'
import { headerLinks, mergeNavLinks } from '../../site-model/navigation'
import { WORKSPACE_APP_KEYS, WORKSPACE_APPS, workspaceAppPath } from '../../site-model/screens'
import { ACCOUNT_PATH, HOME_LABEL, ORG_FILTER_KEY, siteAddress } from '../../site-model/site-path'
import { singularOf } from '../../site-model/table-names'
import { addressPart } from '../../site-model/texts'
import { itemKindWord, SIGNATURE_STATUS_WORDS } from '../../site-model/words'
import { kpiValueWords } from '../kpi-words'
import { appointmentList } from './appointments'
import { contactOf } from './contact'
import { dateTimeInZone, plainDate } from './dates'
import { formView } from './form-view'
import { membershipView } from './membership-view'
import { portalHomeLinks } from './portal-home-links'
import { kindIcon, previewWithoutLabel, sectionIcon, sectionPurpose } from './section-words'
import type { SiteRecord } from './site-record'

/**
 * Has a query already, which is why the organization's filter must be able to follow an ampersand.
 */
const NEW_CONTACT_PATH = '/crm/contacts?create=person'
/**
 * Where the team links lead when the record names no team.
 */
const TEAMS_PATH = '/workspace/teams'

/** What the parts of the site data are made from. */
interface Source {
  /**
   * Read by the part functions but not changed by them.
   */
  readonly site: SiteRecord
  /**
   * True when the record has the viewer's email; a viewer without one counts as a visitor.
   */
  readonly isSignedIn: boolean
  /** The address of a page of the site. */
  readonly join: (path: string) => string
  /** The platform's web site. */
  readonly main: string
  /** A page of the web site that shows this organization alone. */
  readonly inOrganization: (path: string) => string
  /**
   * One moment for the whole build, so that no two dates of a page are judged against different
   * years or days.
   */
  readonly now: Date
}

/**
 * What the code of a company's stored pages reads by its hooks. The platform draws the same pages from a record of the
 * same form, so no name in it can change.
 */
export type SiteData = ReturnType<typeof buildSiteData>

/**
 * The type of the site data is inferred from what this returns, so renaming or removing a key here
 * changes what stored pages can read.
 */
export function buildSiteData(site: SiteRecord, main: string, now = new Date()) {
  const join = (path: string) => siteAddress(site.base, path)
  const inOrganization = (path: string) => {
    // '/hub' gets '?org_filter=org%201', while '/crm/contacts?create=person' gets
    // '&org_filter=org%201'. A second question mark would make the filter part of the first value.
    const mark = path.includes('?') ? '&' : '?'
    return `${main}${path}${mark}${ORG_FILTER_KEY}=${addressPart(site.organizationId)}`
  }
  // Being signed in is settled here once; the functions below take it from the source and do not
  // look at the email again to decide it.
  const source: Source = { site, isSignedIn: Boolean(site.viewerEmail), join, main, inOrganization, now }
  return {
    company: companyOf(source),
    viewer: viewerOf(source),
    nav: navOf(source),
    placed: placedOf(source),
    signIn: signInOf(source),
    mine: mineOf(source),
    sections: sectionsOf(source),
    teams: teamsOf(source),
    people: {
      people: (site.parts?.people ?? []).map(({ name, title, email, role, teams }) => ({
        name,
        title,
        email,
        role,
        teams: [...teams],
      })),
    },
    kpis: kpisOf(source),
    membership: membershipView(site, join, main),
    site: siteOf(source),
    team: teamOf(source),
    form: formView(site, join, main),
  }
}

/**
 * Lets a link be offered only where the navigation has that layer, so that a site without the page
 * does not point to it.
 */
const hasLayer = ({ nav }: SiteRecord, path: string) => nav.layers.some((layer) => layer.path === path)

function companyOf({ site, join }: Source) {
  const { look, logoUrl, booking, website } = site
  // The logo of the look comes first and the one from the site's files second; with neither, the
  // company's logo is null and not an object without an address.
  const logo = look.logoUrl ?? logoUrl
  return {
    name: look.name,
    abbreviation: look.abbreviation,
    about: look.description,
    welcome: look.welcome,
    logo: logo === null ? null : { url: logo },
    contact: contactOf(site),
    booking: booking && { href: join(booking.path), label: 'Book an appointment' },
    services: site.services.map(({ name, description, minutes }) => ({ name, description, minutes })),
    links: companyLinks(site.links, website, look.footerLinks).map(({ label, href, mark }) => ({
      label,
      href,
      external: /^https?:\/\//i.test(href),
      mark,
    })),
    website,
    websiteLabel: website && webAddressLabel(website),
    webAddress: site.webAddress,
  }
}

/**
 * A relation or an admin flag in the record is not enough: both are reported only for someone
 * signed in. The link home and its label are left out entirely for a visitor, so test for the key
 * and not for null.
 */
function viewerOf({ site, isSignedIn, join, inOrganization }: Source) {
  return {
    signedIn: isSignedIn,
    related: isSignedIn && site.relatedToCompany,
    email: site.viewerEmail,
    avatarUrl: site.viewerAvatarUrl,
    accountHref: hasLayer(site, ACCOUNT_PATH) ? join(ACCOUNT_PATH) : null,
    firstName: site.parts?.firstName ?? null,
    manages: isSignedIn && site.parts?.admin === true,
    ...(isSignedIn && { homeHref: inOrganization('/'), homeLabel: HOME_LABEL }),
  }
}

function navOf({ site, isSignedIn, join }: Source) {
  const { nav, here, look, publicSections, menuPages, parts } = site
  // The public sections come before the menu's pages, and the header and footer are both made from
  // this one list.
  const pages = [...publicSections, ...menuPages]
  // The front page and the account page are layers as well, but they have their own links and need
  // no door.
  const layerDoors = nav.layers.filter(({ path }) => path !== '/' && path !== ACCOUNT_PATH)
  // The employee's door is offered on any site, the client's only where there is a portal to sign
  // in to.
  const signInDoors = [
    { label: 'Employee sign-in', href: join('/workspace/login') },
    ...(site.portal ? [{ label: 'Client sign-in', href: join('/portal/login') }] : []),
  ]
  // Once the parts bring sections of their own, the public ones are left out here, even if that
  // list is empty. Paths go through join at this point, so the results must not be joined again.
  return {
    home: join('/'),
    here: { label: here.label || look.name, path: join(here.path || '/') },
    header: headerLinks(nav.layers, pages).map(({ label, path, current }) => ({ label, path: join(path), current })),
    footer: mergeNavLinks(nav.layers, pages).map(({ label, path }) => ({ label, path: join(path) })),
    sections: parts?.sections ? [] : publicSections.map(({ label, path, line }) => ({ label, path: join(path), line })),
    doors: isSignedIn
      ? layerDoors.map(({ label, path }) => ({ label: `Go to ${label}`, href: join(path) }))
      : signInDoors,
    withheld: [...site.withheldAddresses],
    signInHref: site.signInHref,
    signInScreen: site.authScreen,
  }
}

/**
 * A record without placed items gives an empty list. The date is a plain day, with the year only
 * when it is not the current one.
 */
function placedOf({ site, join, now }: Source) {
  return {
    items: (site.placed ?? []).map(({ title, path, kind, summary, updatedAt }) => ({
      title,
      href: join(path),
      kind,
      kindLabel: itemKindWord(kind),
      summary,
      date: plainDate(updatedAt, now),
      icon: kindIcon(kind),
    })),
  }
}

function signInOf({ site, isSignedIn, join }: Source) {
  // The defaults fill in for absent fields one by one, so a step can change its title and keep the
  // usual line.
  const { step = 'login', title = 'Sign in', line = 'Sign in to continue.', notice = null } = site.signIn ?? {}
  return { step, title, line, notice, signedIn: isSignedIn, loginHref: site.signInHref, homeHref: join('/') }
}

/**
 * Joins three separate sources: the person's lists and files, their appointments and what their
 * portals hold. Any of them can be missing without affecting the others.
 */
function mineOf({ site: { parts, zone }, join, main, now }: Source) {
  const { mine, appointments, portalHome } = parts ?? {}
  const appointmentHref = (id: string) => {
    // Not each appointment has a portal; one without a slug is still listed, with null for its
    // link.
    const slug = ownValue(appointments?.slugs ?? {}, id)
    return slug ? `${main}${portalPath(slug)}?show=appointments#visit-${id}` : null
  }
  // Rows open on the company's site, while signatures, files and what comes from the portals open
  // on the platform. A person's own list with one entry is named in the singular: 'Open Invoices'
  // becomes 'Open Invoice'. The links spread in at the end bring the keys forms, uploads and
  // messages, so those names must not be used above.
  return {
    lists: (mine?.lists ?? []).map(({ title, scope, count, capped, path, rows }) => ({
      title: scope === 'yours' && count === 1 ? singularOf(title) : title,
      scope,
      count,
      capped,
      rows: rows.map((row) => ({
        id: row.id,
        title: row.title,
        line: row.line,
        status: row.status,
        by: row.by,
        date: dateTimeInZone(row.at, zone, now),
        // A link leads to what was sent, never to the empty form that it was sent with.
        href: row.path === null || row.path === path ? null : join(row.path),
      })),
    })),
    signatures: (mine?.signatures ?? []).map(({ title, status, path }) => ({
      title,
      status: status && (ownValue(SIGNATURE_STATUS_WORDS, status) ?? status),
      href: path === null ? null : main + path,
    })),
    files: (mine?.files ?? []).map(({ name, fileId }) => ({ name, href: main + sharedFilePath(fileId) })),
    appointments: appointmentList(appointments?.appointments ?? [], appointmentHref, zone, now),
    bookHref: appointments?.book ?? null,
    ...portalHomeLinks(portalHome, main, zone, now),
  }
}

/**
 * The unjoined path is the key for both the purpose and the icon; a joined one would miss the
 * tables on a site whose base is not empty.
 */
const sectionsOf = ({ site, join }: Source) =>
  (site.parts?.sections ?? []).map((section) => ({
    label: section.label,
    path: join(section.path),
    purpose: sectionPurpose(section.path, section.purpose),
    count: section.count,
    preview: previewWithoutLabel(section),
    yours: section.yours,
    icon: sectionIcon(section.path),
  }))

function teamsOf({ site: { parts }, join }: Source) {
  // Defaults stand in at both levels, for absent parts and for absent fields, and grant nothing:
  // no admin and no teams.
  const { isAdmin = false, teams = [] } = parts?.teams ?? {}
  return { isAdmin, teams: teams.map(({ name, path, members }) => ({ name, path: join(path), members })) }
}

function kpisOf({ site: { parts }, join }: Source) {
  const board = parts?.kpis
  // Null tells a page that there is no board at all, which differs from a board without tables.
  if (!board) return null
  // Each figure is given raw, with its unit, and also as finished words, so a page can draw it or
  // simply print it.
  return {
    weekStart: board.weekStart,
    tables: board.tables.map((table) => ({
      title: table.title,
      total: table.total,
      thisWeek: table.thisWeek,
      lastWeek: table.lastWeek,
      path: table.path === null ? null : join(table.path),
      meaning: table.meaning,
      label: table.label,
      value: table.value,
      unit: table.unit,
      hint: table.hint,
      empty: table.empty,
      words: kpiValueWords(table),
    })),
    owed: board.owed,
  }
}

function siteOf({ site, isSignedIn, join, main, inOrganization }: Source) {
  const isKnown = site.organizationId !== ''
  const isRelated = site.relatedToCompany && isKnown
  // A module that the site draws itself opens on the site; any other opens on the platform,
  // narrowed to this organization. Each key therefore has an address.
  const moduleHrefs = WORKSPACE_APP_KEYS.map((key) => [
    key,
    site.ownModules.includes(key) ? join(workspaceAppPath(key)) : inOrganization(WORKSPACE_APPS[key].path),
  ])
  // Null means that the link must not be drawn. The portal needs both the flag and a layer in the
  // navigation, and the hub needs a signed-in administrator of a known organization.
  return {
    madeWithShown: site.madeWithShown,
    madeWithHref: main,
    privacyHref: join('/privacy'),
    termsHref: join('/terms'),
    appHref: main,
    appointmentsHref: isRelated ? inOrganization('/appointments') : null,
    dailyCloseHref: isRelated && site.dailyClosePath !== null ? join(site.dailyClosePath) : null,
    openedAsApp: site.openedAsApp,
    portalHref: site.portal && hasLayer(site, '/portal') ? join('/portal') : null,
    hubHref: isSignedIn && site.parts?.admin === true && isKnown ? inOrganization('/hub') : null,
    newHrefs: isRelated ? { contact: inOrganization(NEW_CONTACT_PATH) } : null,
    moduleHrefs: Object.fromEntries(moduleHrefs) as Readonly<Record<(typeof WORKSPACE_APP_KEYS)[number], string>>,
  }
}

function teamOf({ site: { team }, join }: Source) {
  // Without a team both links lead to the list of teams, so a page about a team can be drawn
  // before one is chosen.
  const href = join(team?.path ?? TEAMS_PATH)
  return {
    name: team?.name ?? '',
    description: team?.description ?? null,
    members: team?.members ?? 0,
    href,
    dashboardHref: team ? join(`${team.path}/dashboard`) : href,
    isAdmin: team?.isAdmin ?? false,
  }
}
