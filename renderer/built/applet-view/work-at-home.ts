import { defaultHeldOrganization, type OrganizationContext } from '@quendal/auth/organization'

/**
 * Has the page work where its applet is from, if that is one of the person's organizations. An applet of another one may have led
 * to it in this window. Else that one would still count as theirs here, and what is proposed could go there without a word.
 */
export async function workAtHome(
  home: string | undefined,
  { snapshot, load }: Pick<OrganizationContext, 'snapshot' | 'load'>,
): Promise<void> {
  const { userId, organizationId, memberships } = snapshot()
  const own = memberships.find(({ id }) => id === home)
  if (!userId || !own || own.id === organizationId) return
  // For this window alone: the person has not chosen another one for all.
  defaultHeldOrganization().write(userId, own.id)
  await load()
}
