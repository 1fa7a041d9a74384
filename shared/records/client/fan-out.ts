// Reads over the several organizations in which a person works.
import { success } from '@quendal/data/results'
import { distinctIds } from '@quendal/data/stored-values'
import type { RecordsError, RecordsResult } from '@quendal/data/types'
import type { ClientCore } from './core'

export interface InOrganization {
  /** Look only in this organization. Without it, the client looks in its own and in its further ones. */
  readonly organization_id?: string | null
}

type Ask<Data> = (core: ClientCore) => Promise<RecordsResult<Data>>

export const isMultiOrganization = (core: ClientCore, named: string | null | undefined) =>
  Boolean(named || core.config.organizationIds?.length)

export function organizationsOf(core: ClientCore, named: string | null | undefined): [string, ...string[]] {
  if (named) return [named]
  const [first = core.organizationId, ...further] = distinctIds([
    core.organizationId,
    ...(core.config.organizationIds ?? []),
  ])
  return [first, ...further]
}

/**
 * Asks one organization after another and returns the first accepted result, beginning where the id was last found.
 * When none is accepted, it returns the result of the organization that was asked first.
 */
export async function findFirst<Data>(
  core: ClientCore,
  { id, named }: { readonly id: string; readonly named: string | null | undefined },
  ask: Ask<Data>,
  accepts: (data: Data) => boolean = () => true,
): Promise<RecordsResult<Data>> {
  if (!isMultiOrganization(core, named)) return ask(core)
  const organizations = organizationsOf(core, named)
  const first = organizations.find((organization) => organization === core.foundIn.get(id)) ?? organizations[0]

  function finds(organization: string, result: RecordsResult<Data>): boolean {
    const isFound = result.ok && accepts(result.data)
    if (isFound) core.foundIn.set(id, organization)
    return isFound
  }

  const firstResult = await ask(core.of(first))
  if (finds(first, firstResult)) return firstResult
  for (const organization of organizations.filter((other) => other !== first)) {
    const result = await ask(core.of(organization))
    if (finds(organization, result)) return result
  }
  return firstResult
}

export interface Unavailable {
  readonly organization_id: string
  readonly reason: string
}

const reasonOf = ({ message, hint }: RecordsError) => (hint ? `${message} ${hint}` : message)

/** Asks every organization at once. Both lists keep the order of the organizations. */
export async function askAll<Data>(core: ClientCore, named: string | null | undefined, ask: Ask<Data>) {
  const available: { readonly organization_id: string; readonly data: Data }[] = []
  const unavailable: Unavailable[] = []
  const asks = organizationsOf(core, named).map(async (id) => [id, await ask(core.of(id))] as const)
  const results = await Promise.all(asks)
  for (const [organization_id, result] of results) {
    if (result.ok) available.push({ organization_id, data: result.data })
    else unavailable.push({ organization_id, reason: reasonOf(result.error) })
  }
  const firstRefusal = results.map(([, result]) => result).find((result) => !result.ok)
  return { available, unavailable, refusal: available.length === 0 ? firstRefusal : undefined }
}

/** Joins the lists of all organizations that gave one. When none did, it returns the first refusal. */
export async function mergeAll<Row>(
  core: ClientCore,
  named: string | null | undefined,
  ask: Ask<readonly Row[]>,
): Promise<RecordsResult<Row[]>> {
  const { available, refusal } = await askAll(core, named, ask)
  return refusal ?? success(available.flatMap(({ data }) => data))
}
