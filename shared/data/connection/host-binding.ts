// A page's host says here which client is the page's and which organization is active. It stands on the
// global object, so that every copy of this package in the page finds it. The desktop process binds nothing.

export interface HostDbBinding {
  /** The page's client. It may throw while there is none. */
  db(): unknown
  organization?(): string | null | undefined
  /** The active organization once it has loaded. It may reject with the host's words for why there is none. */
  awaitOrganization?(): Promise<string | null | undefined>
}

const BINDING: unique symbol = Symbol.for('quendal.data.host-db.binding')
const ORGANIZATION: unique symbol = Symbol.for('quendal.data.host-db.organization')
const ORGANIZATION_WAIT: unique symbol = Symbol.for('quendal.data.host-db.organization-wait')

/** A stand-in for the page's client, whichever that is at the moment, has the value true under this key. */
export const HOST_CLIENT_PROXY = Symbol.for('quendal.data.host-db.client-proxy')

const host = globalThis as {
  [BINDING]?: HostDbBinding
  [ORGANIZATION]?: HostDbBinding['organization']
  [ORGANIZATION_WAIT]?: HostDbBinding['awaitOrganization']
}

/** Replaces the page's binding; null leaves it without one. */
export function bindHostDb(binding: HostDbBinding | null): void {
  host[BINDING] = binding ?? undefined
  host[ORGANIZATION] = binding?.organization?.bind(binding)
  host[ORGANIZATION_WAIT] = binding?.awaitOrganization?.bind(binding)
}

function isHostClientProxy(client: unknown): boolean {
  return typeof client === 'object' && client !== null && Reflect.get(client, HOST_CLIENT_PROXY) === true
}

export const isUnboundHostProxy = (client: unknown) => !host[BINDING] && isHostClientProxy(client)

/** The page's client; nothing while no host is bound. It throws what the host throws. */
export const hostClient = () => host[BINDING]?.db()

function isPageClient(client: unknown): boolean {
  const binding = host[BINDING]
  if (!binding) return false
  try {
    return binding.db() === client || isHostClientProxy(client)
  } catch {
    // The host has no client yet, so this one is not it.
    return false
  }
}

const asId = (value: unknown) => (typeof value === 'string' && value !== '' ? value : null)

/** Only the page's own client has the page's organization: another may be a visitor's or someone else's. */
export function hostOrganizationFor(client: unknown): string | null {
  return isPageClient(client) ? asId(host[ORGANIZATION]?.()) : null
}

/** The same for a save, which waits while the host is still loading its organization. */
export async function hostOrganizationAtSaveFor(client: unknown): Promise<string | null> {
  return hostOrganizationFor(client) ?? (isPageClient(client) ? asId(await host[ORGANIZATION_WAIT]?.()) : null)
}
