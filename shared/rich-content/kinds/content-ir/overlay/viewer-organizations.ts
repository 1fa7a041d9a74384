/*
 * Finds the ids of the organizations a viewer belongs to, and tells when they change. The host's
 * list comes first; the database is asked when the host has none or when `askDatabaseNext` was
 * called, and then both are joined. Each read leaves a signature of its list, which `watch`
 * compares with the host's later lists, so nothing is reported before a first read.
 */
import { callAll } from '@quendal/data'
import { mbr_for_user } from '@quendal/data/tables/public.generated'
import { readHostCapability, warnHostMissing } from '@quendal/rich-content/host'
import { kindDataDb, kindReadErrorMessage } from '@quendal/rich-content/kinds/data'

async function readMemberships(): Promise<string[]> {
  const arguments_ = { p_container_type: 'organization' }
  const rows = await callAll(await kindDataDb(), mbr_for_user, arguments_, { order: ['id'] })
  return rows.flatMap(({ container_id: id, status }) => (id && (!status || status === 'active') ? [id] : []))
}

/**
 * Order and repeats don't count: `['b', 'a', 'b']` and `['a', 'b']` both give `a,b`.
 */
const signatureOf = (ids: readonly string[]) => [...new Set(ids)].toSorted().join()

/** The organizations whose views the person sees. */
export class ViewerOrganizations {
  /** Of the last list that was read. */
  #signature: string | undefined
  #asksDatabase = false
  #stop: (() => void) | undefined

  /** The host's list may lack one that the person has just joined. */
  askDatabaseNext(): void {
    this.#asksDatabase = true
  }

  async read(): Promise<string[]> {
    try {
      const host = readHostCapability('kindViewerOrganizations')
      const known = host?.known() ?? (await host?.list?.())
      this.#signature = known ? signatureOf(known) : undefined
      if (known && !this.#asksDatabase) return [...new Set(known)]
      // Set back before the wait, so that a call to `askDatabaseNext` during the read still holds
      // for the next one.
      this.#asksDatabase = false
      const memberships = await readMemberships()
      // The host's signature stays if there is one, since `watch` compares it with the host's list
      // and not with the joined one.
      this.#signature ??= signatureOf(memberships)
      return [...new Set([...(known ?? []), ...memberships])]
    } catch (failure) {
      throw new Error(
        `kind_component_layer overlay: the viewer's organizations could not be read — ${kindReadErrorMessage(failure)}`,
        { cause: failure },
      )
    }
  }

  /** Tells when the person has joined or left one. A host that can't watch yet is asked again. */
  watch(onChange: () => void): void {
    if (this.#stop) return
    const host = readHostCapability('kindViewerOrganizations')
    if (!host) {
      warnHostMissing(
        'kindViewerOrganizations',
        'the kind-component overlay does not re-read when the viewer joins or leaves an organization',
      )
      return
    }
    const stop = host.subscribe(() => {
      const known = host.known()
      // A host that doesn't know its list at the moment can't be compared, so its signal counts as
      // news if it has a `list` to ask.
      const isNews = known ? signatureOf(known) !== this.#signature : host.list !== undefined
      if (this.#signature !== undefined && isNews) onChange()
    })
    this.#stop = stop ?? undefined
  }
}
