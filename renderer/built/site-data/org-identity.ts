import { listOf, numberOr, oneOf, recordOf, recordsOf, type Stored } from '@quendal/data/stored-values'
import { initialsOf, UUID_IN_TEXT } from '@quendal/kit/format'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { checkedSiteAddress } from '../site-model/checked-address'
import { webAddressLabel } from '../site-model/company-links'
import { httpsOrNull, textOrNull } from '../site-model/texts'
import { type KpiBoardData, parseKpiBoard } from './kpi-board'
import { sitePathOrNull, wholeCountOr } from './stored-facts'

interface NamedAddress {
  readonly href: string
  readonly label: string
}

/** An item that the company has placed on a page. */
export interface PlacedItem {
  readonly id: string
  readonly itemId: string | null
  readonly kind: string
  readonly kindLabel: string
  readonly title: string
  readonly summary: string | null
  readonly icon: string | null
  readonly path: string
  readonly sectionPath: string
  readonly createdAt: string | null
  readonly updatedAt: string | null
  readonly order: number
}

interface MineRow {
  readonly id: string
  readonly title: string
  readonly line: string | null
  readonly status: string | null
  readonly at: string | null
  readonly by: 'you' | 'company' | null
  readonly path: string | null
}

/** What a form has brought in: from the person, or from everybody. */
interface MineList {
  readonly formId: string
  readonly title: string
  readonly scope: 'yours' | 'company'
  readonly count: number
  /** There are more than were counted. */
  readonly capped: boolean
  readonly path: string | null
  readonly rows: readonly MineRow[]
}

/** The person's own things with the company. */
export interface Mine {
  readonly lists: readonly MineList[]
  readonly signatures: readonly {
    readonly title: string
    readonly status: string | null
    readonly path: string | null
  }[]
  readonly files: readonly { readonly fileId: string; readonly name: string; readonly mime: string | null }[]
}

/** A section of the site with what lies in it. */
export interface SectionSummary {
  readonly path: string
  readonly label: string
  readonly purpose: string | null
  readonly count: number
  readonly preview: readonly string[]
  readonly yours: number
}

/** What the platform knows of a company for one of its pages. */
interface OrgIdentityOfPage {
  readonly organizationId: string
  readonly name: string
  readonly abbreviation: string
  readonly about: string | null
  readonly website: NamedAddress | null
  readonly address: NamedAddress | null
  readonly logo: { readonly url: string } | { readonly fileId: string } | null
  readonly accent: string | null
  readonly welcome: string | null
  readonly links: readonly NamedAddress[]
  readonly contact: Readonly<Partial<Record<ContactKey, string>>>
  readonly doors: {
    readonly signedIn: boolean
    readonly portal: boolean
    readonly goTo: readonly { readonly path: string; readonly label: string }[]
  }
  readonly items: readonly PlacedItem[]
  readonly mine: Mine
  readonly viewer: { readonly firstName: string | null; readonly admin: boolean } | null
  readonly sections: readonly SectionSummary[]
  readonly kpis: KpiBoardData | null
}

const GO_TO_PATHS = ['/portal', '/workspace', '/studio'] as const

const CONTACT_KEYS = ['email', 'phone', 'address', 'hours'] as const
type ContactKey = (typeof CONTACT_KEYS)[number]

const PREVIEW_LENGTH = 3
const SEPARATOR = ' · '

/** A title made of several parts, without those that name a record by its id. */
function cleanTitle<Fallback>(value: unknown, fallback: Fallback): string | Fallback {
  const parts = (textOrNull(value) ?? '').split(SEPARATOR)
  return parts.filter((part) => !UUID_IN_TEXT.test(part)).join(SEPARATOR) || fallback
}

const readRow = (row: Stored): MineRow[] => {
  const id = textOrNull(row.id)
  if (!id) return []
  return [
    {
      id,
      title: cleanTitle(row.title, 'Untitled'),
      line: cleanTitle(row.line, null),
      status: textOrNull(row.status),
      at: textOrNull(row.at),
      by: oneOf(['you', 'company'], row.by) ?? null,
      path: sitePathOrNull(row.path),
    },
  ]
}

function readList(list: Stored): MineList[] {
  const [formId, title] = [textOrNull(list.form_id), textOrNull(list.title)]
  if (!formId || !title) return []
  return [
    {
      formId,
      title,
      scope: list.scope === 'company' ? 'company' : 'yours',
      count: isFiniteNumber(list.count) && list.count >= 0 ? list.count : 0,
      capped: list.capped === true,
      path: sitePathOrNull(list.path),
      rows: recordsOf(list.rows).flatMap(readRow),
    },
  ]
}

function parseMine(value: unknown): Mine {
  const { lists, signatures, files } = recordOf(value)
  return {
    lists: recordsOf(lists).flatMap(readList),
    signatures: recordsOf(signatures).flatMap((signature) => {
      const title = textOrNull(signature.title)
      return title ? [{ title, status: textOrNull(signature.status), path: sitePathOrNull(signature.path) }] : []
    }),
    files: recordsOf(files).flatMap((file) => {
      const [fileId, name] = [textOrNull(file.file_id), textOrNull(file.name)]
      return fileId && name ? [{ fileId, name, mime: textOrNull(file.mime) }] : []
    }),
  }
}

/** Null without a title and a path: there would be nothing to press. */
export function parsePlacedItem(item: Stored): PlacedItem | null {
  const [title, path] = [textOrNull(item.title), sitePathOrNull(item.path)]
  if (!title || !path) return null
  return {
    id: textOrNull(item.id) ?? path,
    itemId: textOrNull(item.item_id),
    kind: textOrNull(item.kind) ?? 'page',
    kindLabel: textOrNull(item.kind_label) ?? 'Page',
    title,
    summary: textOrNull(item.summary),
    icon: textOrNull(item.icon),
    path,
    sectionPath: sitePathOrNull(item.section_path) ?? (path.slice(0, path.lastIndexOf('/')) || '/'),
    createdAt: textOrNull(item.created_at),
    updatedAt: textOrNull(item.updated_at),
    order: numberOr(item.order, 0),
  }
}

function readSection(section: Stored): SectionSummary[] {
  const [path, label] = [sitePathOrNull(section.path), textOrNull(section.label)]
  if (!path || !label) return []
  return [
    {
      path,
      label,
      purpose: textOrNull(section.purpose),
      count: wholeCountOr(section.count, 0),
      preview: listOf(section.preview)
        .flatMap((text) => textOrNull(text) ?? [])
        .slice(0, PREVIEW_LENGTH),
      yours: wholeCountOr(section.yours, 0),
    },
  ]
}

function namedAddress(value: unknown): NamedAddress | null {
  const href = checkedSiteAddress(textOrNull(value))
  return href ? { href, label: webAddressLabel(href) } : null
}

function parseFacts(value: unknown) {
  const { website, address, contact, links } = recordOf(value)
  const given = recordOf(contact)
  return {
    website: namedAddress(textOrNull(website)?.replace(/^http:\/\//i, 'https://')),
    address: namedAddress(address),
    contact: Object.fromEntries(
      CONTACT_KEYS.flatMap((key) => (textOrNull(given[key]) ? [[key, textOrNull(given[key])]] : [])),
    ),
    links: recordsOf(links).flatMap((link) => {
      const [label, href] = [textOrNull(link.label), checkedSiteAddress(textOrNull(link.url) ?? textOrNull(link.href))]
      return label && href ? [{ label, href }] : []
    }),
  }
}

function readLogo({ logo_url, logo_file_id }: Stored): OrgIdentityOfPage['logo'] {
  const [url, fileId] = [httpsOrNull(logo_url), textOrNull(logo_file_id)]
  return url ? { url } : fileId ? { fileId } : null
}

function readDoors(value: unknown): OrgIdentityOfPage['doors'] {
  const { signed_in, portal, go_to } = recordOf(value)
  return {
    signedIn: signed_in === true,
    portal: portal === true,
    goTo: recordsOf(go_to).flatMap((door) => {
      const [path, label] = [oneOf(GO_TO_PATHS, door.path), textOrNull(door.label)]
      return path && label ? [{ path, label }] : []
    }),
  }
}

/** Null for anything that names no organization. */
export function parseOrgIdentityOfPage(answer: unknown): OrgIdentityOfPage | null {
  const given = recordOf(answer)
  const [organizationId, name] = [textOrNull(given.organization_id), textOrNull(given.name)]
  if (!organizationId || !name) return null
  const { viewer } = given
  return {
    organizationId,
    name,
    abbreviation: textOrNull(given.abbreviation) ?? initialsOf(name),
    about: textOrNull(given.description),
    ...parseFacts(given.facts),
    logo: readLogo(given),
    accent: textOrNull(given.accent),
    welcome: textOrNull(given.welcome),
    doors: readDoors(given.doors),
    items: recordsOf(given.items).flatMap((item) => parsePlacedItem(item) ?? []),
    mine: parseMine(given.mine),
    viewer: isRecord(viewer) ? { firstName: textOrNull(viewer.first_name), admin: viewer.admin === true } : null,
    sections: recordsOf(given.sections).flatMap(readSection),
    kpis: parseKpiBoard(given.kpis),
  }
}
