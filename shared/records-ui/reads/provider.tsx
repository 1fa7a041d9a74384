/*
 * Creates the client of the record store from a config and hands it down through a context. The
 * client is kept for as long as the parts of the config that it is built from stay the same, so
 * components below don't get a new one at every draw. Hooks read it back, and all but the optional
 * one throw outside a provider.
 */
import { sharedContext } from '@quendal/kit/shared-context'
import {
  type Actor,
  createRecordsClient,
  type RecordsClient,
  type RecordsClientConfig,
  type RecordsErrorReport,
} from '@quendal/records'
import { type ReactNode, useContext, useLayoutEffect, useMemo, useRef } from 'react'

const ClientContext = sharedContext<RecordsClient | null>('@quendal/records-ui/client', null)

export interface RecordsProviderConfig extends RecordsClientConfig {
  readonly actor: Actor
}

const NO_ACTOR =
  'RecordsProvider needs config.actor — who is acting: { actor: "user" } for a signed-in person ("agent" or "system" for those). Pass it beside dataSource and organizationId.'

const NO_PROVIDER =
  "useRecordsClient was called outside RecordsProvider. Mount the provider once, high in the page, with the backend client that already carries the person's session, the actor word and the organization id: the store is keyed (organization_id, id), and this package never guesses which organization was meant."

/** Gives the page below it one client of the record store. */
export function RecordsProvider({ config, children }: { config: RecordsProviderConfig; children?: ReactNode }) {
  if (!config?.actor) throw new Error(NO_ACTOR)
  const { dataSource, organizationId, realtime, resolver, schema, onError } = config
  // Taken apart into plain values, so a new actor object with the same content doesn't make a new
  // client. The other parts are compared by identity and should be kept stable by the caller.
  const { actor, user_id, on_behalf_of } = config.actor

  // A page hands in a new function at every draw, which is no reason for a new client.
  const newestOnError = useRef(onError)
  // Has no dependency list, so it runs after every commit and the client's reports reach the
  // latest handler.
  useLayoutEffect(() => {
    newestOnError.current = onError
  })
  // Only whether there is a handler matters to the client: replacing one keeps it, adding or
  // removing one builds another.
  const hears = onError !== undefined

  const client = useMemo(
    () =>
      createRecordsClient({
        dataSource,
        organizationId,
        actor: { actor, ...(user_id && { user_id }), ...(on_behalf_of && { on_behalf_of }) },
        ...(realtime && { realtime }),
        ...(resolver !== undefined && { resolver }),
        ...(schema !== undefined && { schema }),
        ...(hears && { onError: (report: RecordsErrorReport) => newestOnError.current?.(report) }),
      }),
    [dataSource, organizationId, actor, user_id, on_behalf_of, realtime, resolver, schema, hears],
  )
  return <ClientContext value={client}>{children}</ClientContext>
}

export const useOptionalRecordsClient = (): RecordsClient | null => useContext(ClientContext)

export function useRecordsClient(): RecordsClient {
  const client = useOptionalRecordsClient()
  if (!client) throw new Error(NO_PROVIDER)
  return client
}

export const useRecordsActor = (): Actor | undefined => useRecordsClient().config.actor
