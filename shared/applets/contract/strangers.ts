import type { AppletChannel } from './channel'

/**
 * Whether the applet is one of an organization that its viewer does not belong to. Anybody can publish an applet, so
 * such a one gets nothing of the viewer's unasked. Guests belong to no organization, and have nothing to lose yet.
 */
export async function isStrangers(channel: Pick<AppletChannel, 'viewer' | 'record'>): Promise<boolean> {
  const [{ guest, organizationIds }, { organizationId }] = await Promise.all([channel.viewer(), channel.record()])
  return !guest && !organizationIds.includes(organizationId)
}
