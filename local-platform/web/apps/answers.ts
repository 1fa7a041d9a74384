/*
 * Turns a stored app into the addresses and objects that describe it to others. placeOf picks the
 * origin and path prefix, and startOf and publishedAnswer build on that choice, so they agree on
 * where an app lies. mineAnswer splits the apps into listed and suggested ones and shapes both
 * through listed. Origins are worked out from `here` by originOf, so an answer follows the address
 * that was asked.
 */
import { DEMO_STARTER } from '../../demo'
import { originOf } from '../../hosts'
import { CARRY_PATH } from '../carry'
import { logoOf } from '../icons/drawings'
import { type App, isCompanyApp } from './store'

/**
 * Path prefixes on a company's own host. The empty one gives the app the root of that host, and so
 * does a kind without an entry.
 */
const COMPANY_PREFIXES: Partial<Record<App['kind'], string>> = {
  company: '',
  workspace: '/workspace',
  portal: '/portal',
}

/** Where an app's pages lie. `here`, as everywhere in this file, is any address of the platform. */
export function placeOf(app: App, here: string): { origin: string; prefix: string } {
  // Without a company there is no slug to make a host from, so both tests must hold. Other apps
  // share the www origin: one with the id 7 gets the prefix /apps/7.
  return isCompanyApp(app) && app.company
    ? { origin: originOf(app.company.slug, here), prefix: COMPANY_PREFIXES[app.kind] ?? '' }
    : { origin: originOf('www', here), prefix: `/apps/${app.id}` }
}

/**
 * An empty prefix becomes a slash, while /portal gets none at its end.
 */
export function startOf(app: App, here: string): string {
  const { origin, prefix } = placeOf(app, here)
  return origin + (prefix || '/')
}

const pictureAddress = (file: string | null | undefined, here: string) =>
  file ? `${originOf('www', here)}/icons/${file}` : null

/**
 * The app's own picture comes first, then the icon of its company.
 */
export const iconOf = ({ icon, company }: App, here: string) =>
  pictureAddress(icon, here) ?? (company && `${originOf('www', here)}/api/company-app/icon/${company.slug}/192`)

export function publishedAnswer(app: App, here: string) {
  const { id, name, kind, company } = app
  const place = placeOf(app, here)
  // The Set folds equal origins: an app on www has one entry in `always_allowed`, an app on a
  // company's host has two. Unlike in the lists, `icon_url` stays null when the app has no picture
  // of its own.
  return {
    id,
    name,
    kind,
    start: startOf(app, here),
    icon_url: pictureAddress(app.icon, here),
    applet: kind === 'applet' ? id : null,
    page: kind === 'page' ? id : null,
    company: company && {
      host: new URL(originOf(company.slug, here)).host,
      id: company.id,
      slug: company.slug,
      name: company.name,
    },
    inside: [place],
    always_allowed: [...new Set([originOf('www', here), place.origin])].map((origin) => ({
      origin,
      prefix: CARRY_PATH,
    })),
    ...(app.start_page === 'frames' && { frames: [{ origin: originOf('widgets', here), prefix: '/embed' }] }),
    revision: String(app.revision),
    chat: app.chat ? { on: true, assistant: `${id}-assistant`, shared_with_company: isCompanyApp(app) } : { on: false },
  }
}

function listed(app: App, here: string) {
  const { name, kind, company, member } = app
  return {
    name,
    kind,
    icon_url: iconOf(app, here),
    company: company && {
      name: company.name,
      abbreviation: company.abbreviation,
      color: company.color,
      logo_url: pictureAddress(logoOf(company.slug), here),
      member,
    },
  }
}

/**
 * An app whose section is null appears neither here nor among the suggestions.
 */
export const isListed = ({ section }: App) => section !== null && section !== 'suggested'

/** The person's list. */
export function mineAnswer(apps: readonly App[], here: string) {
  // The starter's icon is a file name, so it is taken out and sent as an address in `icon_url`.
  const { icon, ...starter } = DEMO_STARTER
  const make = `${originOf('www', here)}/make/app`
  return {
    apps: apps
      .filter(isListed)
      .map((app) => ({ id: app.id, section: app.section, draft: app.draft, ...listed(app, here) })),
    suggested: apps
      .filter(({ section }) => section === 'suggested')
      .map((app) => ({ key: app.suggestion, ...listed(app, here) })),
    starters: [{ ...starter, icon_url: pictureAddress(icon, here) }],
    make,
    build: make,
    builder: make,
  }
}
