// In which organization an applet works for the person in front of it.
import type { AppletViewer } from './channel'
import type { AppletRecord } from './record'

type Applet = Pick<AppletRecord, 'organizationId'>

/**
 * An applet works in the organization that it is from, where its jobs run and its records lie. Else it would act in whichever
 * of their organizations its viewer has just worked in, where its author need not belong. A stranger's applet works where
 * the viewer does. Null for somebody who works in none.
 */
export const workplaceOf = (
  { organizationIds, activeOrganizationId }: Pick<AppletViewer, 'organizationIds' | 'activeOrganizationId'>,
  { organizationId }: Applet,
): string | null => (organizationIds.includes(organizationId) ? organizationId : activeOrganizationId)

/**
 * Where somebody has chosen to use a stranger's applet, and who pays for it. What they have said to it for another
 * organization is neither shown there nor gone on with. Null for any other applet, and while nobody can say whose it is: their
 * own must find its runs again.
 */
export const chosenWorkplaceOf = (viewer: AppletViewer, { organizationId }: Applet): string | null =>
  viewer.guest || viewer.unsure || viewer.organizationIds.includes(organizationId) ? null : viewer.activeOrganizationId
