import { answered, call, type Db, type FunctionDoor, hub, iam, qualified, type WireError } from '@quendal/data'
import { saidOf } from '@quendal/data/connection/errors'
import type { Stored } from '@quendal/data/stored-values'
import { isRecord } from '@quendal/kit/unknown-value'
import { type FrameMenu, type FrameResolution, parseFrameMenu, parseFrameResolution } from '../site-model/frames'
import { parseSectionResolution, type SectionResolution } from '../site-model/section-resolution'
import { parseSectionList, type Section } from '../site-model/sections'
import { type CompanyPublicFacts, parseCompanyFacts } from './company-facts'

/** Who reads a company's site. */
export interface OrgSpaceAsker {
  /** The person's own connection. */
  readonly asker: Db
  /** Makes a connection that is signed out. */
  readonly stranger: () => Db
}

type Arguments = Readonly<Record<string, unknown>>

/** The REST client writes a missing code as an empty one. */
const isSessionMissing = ({ code, message }: WireError) => !code && /^AuthSessionMissingError\b/.test(message ?? '')

const ask = (db: Db, door: FunctionDoor, args: Arguments) => answered(() => call(db, door, args))

const refusal = (label: string, error: WireError, visitor = '') =>
  new Error(`${label} refused${visitor}: ${saidOf(error)}`, { cause: error })

/** A site is open to visitors, so a person whose session is gone reads it as one. */
export async function readAsPersonOrVisitor<Parsed>(
  { asker, stranger }: OrgSpaceAsker,
  door: FunctionDoor,
  args: Arguments,
  parse: (answer: unknown) => Parsed,
  label = qualified(door),
): Promise<Parsed> {
  const own = await ask(asker, door, args)
  if (!own.error) return parse(own.data)
  if (!isSessionMissing(own.error)) throw refusal(label, own.error)
  const visitors = await ask(stranger(), door, args)
  if (visitors.error) throw refusal(label, visitors.error, ' a signed-out visitor')
  return parse(visitors.data)
}

export const readOrgSections = (asker: OrgSpaceAsker, organizationId: string): Promise<Section[]> =>
  readAsPersonOrVisitor(asker, iam.org_sections_list, { p_org: organizationId }, parseSectionList)

export const resolveOrgSection = (
  asker: OrgSpaceAsker,
  organizationId: string,
  path: string,
): Promise<SectionResolution> =>
  readAsPersonOrVisitor(asker, iam.org_section_resolve, { p_org: organizationId, p_path: path }, parseSectionResolution)

/** A locked frame is read with the value that unlocks it. */
export function resolveFrame(
  asker: OrgSpaceAsker,
  organizationId: string,
  placementId: string,
  rest: string,
  unlock?: string | null,
): Promise<FrameResolution> {
  const args = { p_org: organizationId, p_placement_id: placementId, p_rest: rest }
  const label = qualified(hub.frame_resolve)
  return unlock
    ? readAsPersonOrVisitor(
        asker,
        hub.frame_resolve_unlocked,
        { ...args, p_unlock: unlock },
        parseFrameResolution,
        label,
      )
    : readAsPersonOrVisitor(asker, hub.frame_resolve, args, parseFrameResolution, label)
}

export const readFrameMenu = (asker: OrgSpaceAsker, organizationId: string, sectionId: string): Promise<FrameMenu> =>
  readAsPersonOrVisitor(asker, hub.frame_menu, { p_org: organizationId, p_section_id: sectionId }, parseFrameMenu)

/** The stored style of the site at that section. A site without its look is still a site, so this never fails. */
export async function readOrgSpaceLook(db: Db, slug: string, sectionPath: string): Promise<Stored | null> {
  const { data, error } = await ask(db, iam.org_space_look, { p_slug: slug, p_section_path: sectionPath })
  if (error) console.error(`[org-space] iam.org_space_look refused for ${slug}: ${saidOf(error)}`)
  return isRecord(data) ? data : null
}

export async function readCompanyPublicFacts(db: Db, organizationId: string): Promise<CompanyPublicFacts | null> {
  const { data, error } = await ask(db, iam.company_public_facts, { p_org: organizationId })
  if (error) throw refusal(qualified(iam.company_public_facts), error)
  return parseCompanyFacts(data)
}
