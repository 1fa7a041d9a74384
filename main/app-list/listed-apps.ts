import type { ListedApp } from '@quendal/bridges/contract'
import { elementsOf, type Fields, fieldsOf, filledText, shownText } from '../outside-values'
import { parseAddress } from '../places'

/** The sections that the home draws under headings of their own. */
export const KNOWN_SECTIONS: readonly string[] = ['yours', 'mine', 'shared', 'company', 'suggested']
/** The kinds that a person makes. */
export const OWN_MAKES: readonly string[] = ['applet', 'page']
/** The kinds that each organization has from the start, made when first opened. */
export const AUTOMATIC_KINDS: readonly string[] = ['workspace', 'portal']

// It is declared in the contract, since the first screen is sent these rows.
export type { ListedApp }

export interface Starter {
  readonly key: string
  readonly name: string
  /** The starter Applet's slug. */
  readonly applet: string
  readonly icon: string | null
}

const httpsAddress = (value: unknown) => (typeof value === 'string' && value.startsWith('https://') ? value : null)

/** The apps, then the suggestions. What cannot be read is left out. */
export function listedFromMine(
  apps: readonly unknown[],
  suggested: unknown,
  onUnknownSection?: ((section: string) => void) | null,
): readonly ListedApp[] {
  const rows = [...apps.map(fieldsOf).map(appRow), ...elementsOf(suggested).map(fieldsOf).map(suggestionRow)].filter(
    (row) => row !== null,
  )
  for (const { section } of rows) {
    if (section !== null && !KNOWN_SECTIONS.includes(section.trim().toLowerCase())) onUnknownSection?.(section)
  }
  return rows
}

function appRow(sent: Fields): ListedApp | null {
  const row = rowOf(sent, filledText(sent.id), filledText(sent.section))
  return row && sent.draft === true ? { ...row, draft: true } : row
}

function suggestionRow(sent: Fields): ListedApp | null {
  const row = rowOf(sent, filledText(sent.key), 'suggested')
  return row && { ...row, suggestion: row.id }
}

function rowOf(sent: Fields, id: string | null, section: string | null): ListedApp | null {
  if (id === null || typeof sent.name !== 'string') return null
  const company = fieldsOf(sent.company)
  const icon = httpsAddress(sent.icon_url)
  const abbreviation = shownText(company.abbreviation).trim()
  const color = filledText(company.color)
  return {
    id,
    name: shownText(sent.name),
    company: shownText(company.name),
    icon,
    ownIcon: icon !== null && !isDrawnCompanyIcon(icon),
    section,
    kind: filledText(sent.kind),
    companyLogo: httpsAddress(company.logo_url),
    ...(abbreviation && { companyAbbreviation: abbreviation }),
    ...(color && { companyColor: color }),
    ...(company.member === true && { companyMember: true }),
  }
}

export function isDrawnCompanyIcon(icon: string | null | undefined): boolean {
  return /^\/api\/company-app\/icon\/[^/]+\/\d+$/.test(parseAddress(icon ?? '')?.pathname ?? '')
}

export function startersFromMine(starters: unknown): readonly Starter[] {
  return elementsOf(starters)
    .map(fieldsOf)
    .flatMap(({ key, name, applet, icon_url }) => {
      if (typeof key !== 'string' || !key.startsWith('starter:')) return []
      if (typeof name !== 'string' || name === '') return []
      if (typeof applet !== 'string' || !/^[\w-]+$/.test(applet)) return []
      return [{ key, name: shownText(name), applet, icon: httpsAddress(icon_url) }]
    })
}

export function inYourApps(row: ListedApp): boolean {
  return row.suggestion === undefined
}

/** A suggestion of a kind that this build has never heard of is not offered. */
export function offeredOnTheHome(row: ListedApp): boolean {
  return inYourApps(row) || [...OWN_MAKES, ...AUTOMATIC_KINDS].some((kind) => kind === row.kind)
}

/** Where New App and Build open. `build` and `builder` are what older web sites call it. */
export function makerFrom(mine: Fields): string | null {
  return httpsAddress(mine.make) ?? httpsAddress(mine.build) ?? httpsAddress(mine.builder)
}

export function canMakeApps(mine: Fields, rows: readonly ListedApp[]): boolean {
  if (makerFrom(mine) === null && (mine.make === null || mine.build === null)) return false
  // Somebody who has nothing but portals is a company's customer.
  return rows.length === 0 || !rows.every((row) => inYourApps(row) && row.kind === 'portal')
}
