import { hub } from '@quendal/data'
import { recordOf, textOr } from '@quendal/data/stored-values'
import {
  type OrgSpaceAsker,
  readAsPersonOrVisitor,
  readOrgSections,
  resolveOrgSection,
} from '../site-data/org-space-reads'
import { type ScreenKey, screenOfPath } from '../site-model/screens'
import { planSectionRead, type SectionReadPlan } from '../site-model/section-read-plan'
import type { SectionResolution } from '../site-model/section-resolution'
import type { Section } from '../site-model/sections'

/** Where a path of a company's site leads this person. */
export interface Destination {
  readonly organizationId: string
  /** The platform's response to the path alone. */
  readonly source: unknown
  readonly sections: readonly Section[]
  /** Null for a screen. */
  readonly resolution: SectionResolution | null
  readonly screen: ScreenKey | null
  /** Why the person gets no page there. */
  readonly refusal: string | null
  readonly sectionPath: string
  readonly plan: SectionReadPlan
}

export const readPageSource = (
  asker: OrgSpaceAsker,
  slug: string,
  path: string,
  read?: SectionReadPlan['read'],
): Promise<unknown> =>
  readAsPersonOrVisitor(
    asker,
    hub.page_source_render_for_viewer,
    {
      p_slug: slug,
      p_path: path,
      p_section_id: read?.sectionId ?? null,
      p_item_kind: read?.item?.kind ?? null,
      p_item_id: read?.item?.id ?? null,
      p_unlock: null,
    },
    (answer) => answer,
  )

function refusalOf({ status }: SectionResolution): string | null {
  if (status === 'ok') return null
  return status === 'sign_in' ? 'Sign in to open this page.' : 'This page is not open to you.'
}

const organizationOf = (source: unknown) => textOr(recordOf(source).organization_id, '')

/** Of the companies that were visited, by slug: a further page then has one request less to wait for. */
const knownOrganizations = new Map<string, string>()

/** A company, as the page was opened for it. */
export interface SiteCompany {
  readonly slug: string
  /** Its organization. An application that is older than this page may not say it. */
  readonly companyId?: string | undefined
}

/** Null when there is no such company. */
export async function findDestination(
  asker: OrgSpaceAsker,
  company: SiteCompany,
  path: string,
): Promise<Destination | null> {
  const { slug, companyId } = company
  const reading = readPageSource(asker, slug, path)
  const known = companyId ?? knownOrganizations.get(slug)
  const organizationId = known ?? organizationOf(await reading)
  if (!organizationId) return null

  const named = screenOfPath(path)
  const [source, sections, answer] = await Promise.all([
    reading,
    readOrgSections(asker, organizationId),
    named ? null : resolveOrgSection(asker, organizationId, path),
  ])
  if (organizationOf(source) !== organizationId) {
    // The slug has been given to another company, or to none. Anybody can take one that a company has given up, and would
    // else be shown below its name.
    if (companyId) return null
    knownOrganizations.delete(slug)
    return findDestination(asker, company, path)
  }
  knownOrganizations.set(slug, organizationId)
  const resolution = answer?.status === 'not_found' ? null : answer
  const screen = resolution ? null : (named ?? 'not-found')
  const sectionPath = resolution?.section?.path ?? (screen ? '/' : path)
  return {
    organizationId,
    source,
    sections,
    resolution,
    screen,
    refusal: resolution && refusalOf(resolution),
    sectionPath,
    plan: planSectionRead({ resolution, sections, rest: resolution?.rest ?? '', asked: path, sectionPath }),
  }
}
