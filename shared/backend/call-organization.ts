/*
 * Decides which organization a call is sent in and writes it into the arguments.
 * `organizationOfCall` must run first, since `withOrganizationFields` takes its result.
 */
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { type CredentialsLike, credentialSource } from './credentials'
import type { ApiArguments, BackendOperation } from './operation'
import {
  matchOrganizationField,
  type OrganizationSource,
  organizationOf,
  requireOrganizationId,
} from './request-organization'
import { awaitCredentialsReady } from './wire'

export interface ClientOrganization {
  readonly organizationId?: OrganizationSource
  /** Settles when the organization is known. */
  readonly awaitOrganization?: () => Promise<unknown>
  readonly credentials?: CredentialsLike
  readonly readyTimeoutMs?: number
}

async function isGuest({ credentials, readyTimeoutMs }: ClientOrganization): Promise<boolean> {
  const source = credentialSource(credentials)
  // Reading before the source is ready could take a guest for someone without a credential.
  await awaitCredentialsReady(source, readyTimeoutMs)
  return (await source.get())?.kind === 'guest'
}

/** The organization that a call is sent in, by its operation's rule. */
export async function organizationOfCall(
  { o: rule, a: access }: BackendOperation,
  named: string | null | undefined,
  client: ClientOrganization,
): Promise<string | null> {
  if (rule === 'exempt') return null
  // An empty string counts as named: it skips this wait and ends as null instead of falling back
  // to the client's organization.
  if (named === null || named === undefined) await client.awaitOrganization?.()
  const organization = organizationOf(named ?? client.organizationId)
  // Other rules let a missing organization pass as null, and the id is not checked for its form.
  if (rule !== 'required') return organization
  const isOpenToGuests = access === 'public' || access === 'guest'
  // The credential is looked at last, so a call that has its organization does not wait for it.
  if (!organization && isOpenToGuests && (await isGuest(client))) return null
  return requireOrganizationId(organization)
}

/** The arguments with the organization written wherever else the operation wants it. */
export function withOrganizationFields(
  { w: places = '' }: BackendOperation,
  given: ApiArguments,
  organization: string | null,
): ApiArguments {
  if (!organization) return given
  // An absent or blank field gets the organization, an equal one stays, and a different one
  // throws.
  const stamped = (fields: Readonly<Record<string, unknown>> | undefined, where: 'body' | 'query') => ({
    ...fields,
    organization_id: matchOrganizationField(fields?.organization_id, organization, where),
  })
  // A body that is no plain record stays as it is, while a wanted query is created even if none
  // was given.
  return {
    ...given,
    ...(places.includes('b') && isPlainRecord(given.body) && { body: stamped(given.body, 'body') }),
    ...(places.includes('q') && { query: stamped(given.query, 'query') }),
  }
}
