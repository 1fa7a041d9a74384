import { isUuid } from '@quendal/kit/format'
import { readSessionPerson } from '../custody/session-person'
import { createOrganizationContext, type OrganizationContext, type OrganizationContextOptions } from './context'
import { defaultHeldOrganization, type HeldOrganization } from './held'
import { forgetCachedOrganizations, pageOrganizationCache } from './page-cache'

/** The desktop's memory of the organization last chosen, which the app's windows and its chat share. */
export interface OrganizationBridge {
  heldOrganization?(userId: string): Promise<string | null>
  holdOrganization?(userId: string, organizationId: string): Promise<unknown>
}

export interface PageOrganizationSources extends Pick<OrganizationContextOptions, 'client' | 'database'> {
  readonly bridge: OrganizationBridge
  /** The `org` value of the page's address. */
  readonly org: string | null
}

/** `org` counts only while the page holds no choice, so that a reload never undoes a switch. */
async function holdFirstChoice({ bridge, org }: PageOrganizationSources, held: HeldOrganization, userId: string) {
  if (held.read(userId)) return
  try {
    const choice = isUuid(org) ? org : await bridge.heldOrganization?.(userId)
    if (choice) held.write(userId, choice.toLowerCase())
  } catch (failure) {
    console.warn('company-app: reading the last chosen organization failed', failure)
  }
}

async function tellSwitch(bridge: OrganizationBridge, userId: string, organizationId: string) {
  try {
    await bridge.holdOrganization?.(userId, organizationId)
  } catch (failure) {
    console.warn('company-app: recording the chosen organization failed', failure)
  }
}

/** The organization context of a built page. It has not loaded yet: the page's connection awaits `load()`. */
export async function pageOrganizationContext(sources: PageOrganizationSources): Promise<OrganizationContext> {
  const { bridge, client, database } = sources
  const held = defaultHeldOrganization()
  // Read before the context listens: the client's first read announces its session, which would start a second load.
  let person = (await readSessionPerson(client))?.userId ?? null
  if (person) await holdFirstChoice(sources, held, person)

  const cached = pageOrganizationCache(() => person)
  const onSwitch = (userId: string, organizationId: string) => void tellSwitch(bridge, userId, organizationId)
  const context = createOrganizationContext({ client, database, held, cached, onSwitch, autoLoad: false })
  context.subscribe(() => {
    const { status, userId } = context.snapshot()
    // The person has signed out or is no member of any organization, so the cached ones must not be used any more.
    if (status === 'none') forgetCachedOrganizations()
    if (status === 'none' || userId) person = userId
  })
  return context
}
