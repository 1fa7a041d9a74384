// Reads over the several organizations in which a person works.
import { success } from '@quendal/data/results'
import { distinctIds } from '@quendal/data/stored-values'
import type { RecordsError, RecordsResult } from '@quendal/data/types'
import type { ClientCore } from './core'

export interface InOrganization {
  /** Only this one is asked. Without it, the client's own and its further ones are. */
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

/** The first accepted answer, trying first where the id was last found. Else the answer of the first one tried. */
export async function findFirst<Data>(
  core: ClientCore,
  { id, named }: { readonly id: string; readonly named: string | null | undefined },
  ask: Ask<Data>,
  accepts: (data: Data) => boolean = () => true,
): Promise<RecordsResult<Data>> {
  if (!isMultiOrganization(core, named)) return ask(core)
  const organizations = organizationsOf(core, named)
  const first = organizations.find((organization) => organization === core.foundIn.get(id)) ?? organizations[0]

  function finds(organization: string, answer: RecordsResult<Data>): boolean {
    const isFound = answer.ok && accepts(answer.data)
    if (isFound) core.foundIn.set(id, organization)
    return isFound
  }

  const firstAnswer = await ask(core.of(first))
  if (finds(first, firstAnswer)) return firstAnswer
  for (const organization of organizations.filter((other) => other !== first)) {
    const answer = await ask(core.of(organization))
    if (finds(organization, answer)) return answer
  }
  return firstAnswer
}

export interface Unavailable {
  readonly organization_id: string
  readonly reason: string
}

const reasonOf = ({ message, hint }: RecordsError) => (hint ? `${message} ${hint}` : message)

/** Asks every organization at once. Both lists are in the organizations' order. */
export async function askAll<Data>(core: ClientCore, named: string | null | undefined, ask: Ask<Data>) {
  const answered: { readonly organization_id: string; readonly data: Data }[] = []
  const unavailable: Unavailable[] = []
  const asks = organizationsOf(core, named).map(async (id) => [id, await ask(core.of(id))] as const)
  const answers = await Promise.all(asks)
  for (const [organization_id, answer] of answers) {
    if (answer.ok) answered.push({ organization_id, data: answer.data })
    else unavailable.push({ organization_id, reason: reasonOf(answer.error) })
  }
  const firstRefusal = answers.map(([, answer]) => answer).find((answer) => !answer.ok)
  return { answered, unavailable, refusal: answered.length === 0 ? firstRefusal : undefined }
}

/** The lists of the organizations that answered, as one. When none did, the first refusal. */
export async function mergeAll<Row>(
  core: ClientCore,
  named: string | null | undefined,
  ask: Ask<readonly Row[]>,
): Promise<RecordsResult<Row[]>> {
  const { answered, refusal } = await askAll(core, named, ask)
  return refusal ?? success(answered.flatMap(({ data }) => data))
}
