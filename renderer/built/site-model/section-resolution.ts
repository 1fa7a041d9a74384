/*
 * Turns an answer of unknown shape into a SectionResolution whose fields agree with its status.
 * parseSectionResolution settles the status first, then fills the fields that belong to one status
 * and leaves them null under the others. parseFirstPage does the same for the kind of page, and
 * falls back to EMPTY_PAGE when a kind lacks what it needs. Code that has checked the kind can
 * therefore rely on the matching field.
 */
import { filledOr, oneOf, recordOf, textOr } from '@quendal/data/stored-values'
import { isRecord } from '@quendal/kit/unknown-value'
import { type Placement, readPlacement, readSection, type Section } from './sections'
import { cleanSitePath } from './site-path'
import { httpsOrNull, textOrNull } from './texts'

const SECTION_STATUSES = ['ok', 'password', 'sign_in', 'forbidden', 'not_found', 'redirect', 'auth'] as const
const FIRST_PAGE_KINDS = ['front', 'list', 'placeholder', 'empty'] as const

/** What stands in for a page that the company has not made yet. */
interface PlaceholderCard {
  readonly words: string
  readonly company: string | null
  readonly layer: string | null
  readonly section: { readonly path: string; readonly label: string } | null
  readonly address: string | null
  readonly who: string | null
  readonly title: string | null
  readonly purpose: string | null
}

/** What a section shows at its own path. */
interface FirstPage {
  readonly kind: (typeof FIRST_PAGE_KINDS)[number]
  readonly placeholder: PlaceholderCard | null
  /** The placed item in front, for `front`. */
  readonly placementId: string | null
  readonly purpose: string | null
  /** The platform's standard page is, or was, the section's own. */
  readonly template: boolean
  readonly customized: boolean
}

/** What a path of the site leads to, for this viewer. */
export interface SectionResolution {
  readonly status: (typeof SECTION_STATUSES)[number]
  readonly section: Section | null
  readonly placement: Placement | null
  /** The part of the path below the section, or below the placement. */
  readonly rest: string
  readonly layer: { readonly key: string | null }
  /** For `redirect`. */
  readonly to: string | null
  /** For `auth`. */
  readonly action: string | null
  // For `ok`.
  readonly canonical: string | null
  /**
   * Null under `ok` too, when the answer holds no record for it.
   */
  readonly first_page: FirstPage | null
  readonly token: string | null
}

export function parseSectionResolution(answer: unknown): SectionResolution {
  const given = recordOf(answer)
  // A target counts only when `by` is sign_in: a redirect to /portal without it ends as not_found.
  const to = given.by === 'sign_in' ? cleanSitePath(given.to) : null
  const action = filledOr(given.action, null)
  const stated = oneOf(SECTION_STATUSES, given.status) ?? 'not_found'
  // Neither status can be acted on without its target or action, so both are downgraded before the
  // fields below are chosen by status.
  const isIncomplete = (stated === 'redirect' && !to) || (stated === 'auth' && !action)
  const status = isIncomplete ? 'not_found' : stated
  const isOk = status === 'ok'
  return {
    status,
    section: readSection(given.section),
    placement: readPlacement(given.placement),
    rest: textOr(given.rest, ''),
    layer: { key: textOr(recordOf(given.layer).key, null) },
    to: status === 'redirect' ? to : null,
    action: status === 'auth' ? action : null,
    canonical: isOk ? cleanSitePath(given.canonical) : null,
    first_page: isOk ? parseFirstPage(given.first_page) : null,
    token: isOk ? textOr(given.token, null) : null,
  }
}

/**
 * One shared object for the fallbacks; the placeholder case spreads it into a new one.
 */
const EMPTY_PAGE: FirstPage = {
  kind: 'empty',
  placeholder: null,
  placementId: null,
  purpose: null,
  template: false,
  customized: false,
}

export function parseFirstPage(answer: unknown): FirstPage | null {
  if (!isRecord(answer)) return null
  const kind = oneOf(FIRST_PAGE_KINDS, answer.kind) ?? 'empty'
  if (kind === 'placeholder') {
    // A card with neither title nor section is null, so kind `placeholder` never comes without its
    // card.
    const card = readPlaceholderCard(answer.placeholder)
    return card ? { ...EMPTY_PAGE, kind, placeholder: card, purpose: card.purpose } : EMPTY_PAGE
  }
  const placementId = kind === 'front' ? textOrNull(answer.placement_id) : null
  // planSectionRead takes its frontId from placementId when the kind is front, so a front without
  // an id must not pass as one.
  if (kind === 'front' && !placementId) return EMPTY_PAGE
  // For a front, no template record means customized, and a record means it only with customized
  // exactly true. A list is never customized.
  const template = isRecord(answer.template) ? answer.template : null
  return {
    kind,
    placeholder: null,
    placementId,
    purpose: textOrNull(template?.purpose),
    template: template !== null,
    customized: kind === 'front' && (!template || template.customized === true),
  }
}

function readPlaceholderCard(value: unknown): PlaceholderCard | null {
  const { words, company, layer, section, address, who, title, purpose } = recordOf(value)
  const { path, label } = recordOf(section)
  const [sectionPath, sectionLabel] = [cleanSitePath(path), textOrNull(label)]
  const card: PlaceholderCard = {
    words: textOrNull(words) ?? 'Template placeholder',
    company: textOrNull(company),
    layer: textOrNull(layer),
    section: sectionPath && sectionLabel ? { path: sectionPath, label: sectionLabel } : null,
    address: httpsOrNull(address),
    who: textOrNull(who),
    title: textOrNull(title),
    purpose: textOrNull(purpose),
  }
  // The default for words would make an empty answer look filled, so only a title or a section
  // proves a card.
  return card.title || card.section ? card : null
}
