import { askingChannel } from '../trust/asking-channel'
import type { PayerName } from '../trust/questions'
import { appletFormOf } from './applet-form'
import type { MountResult } from './mount-options'
import type { MountedApplet } from './mounted-applet'

/**
 * Makes what an applet is drawn by. Each form is loaded by itself: a framed page needs no compiler, and a component no
 * bridge.
 */
export async function prepareApplet(
  given: Omit<MountedApplet, 'where' | 'payerName'> & { readonly isAmongStrangers: boolean },
): Promise<MountResult> {
  const { record, isAmongStrangers, options } = given
  const { kind, where } = appletFormOf(record)
  const payerName: PayerName = (organizationId = record.organizationId) => options.payerName?.(organizationId)
  const channel = askingChannel({
    channel: given.channel,
    record,
    isAmongStrangers,
    isFramed: kind === 'html',
    confirmSpend: options.frame?.confirmSpend,
    payerName,
  })
  const applet = { ...given, channel, where, payerName }
  if (kind === 'html') return (await import('./html-applet')).mountHtmlApplet(applet)
  if (kind === 'layout' && record.layout) {
    return (await import('./layout-applet')).mountLayoutApplet(applet, record.layout)
  }
  return (await import('./component-applet')).prepareComponentApplet(applet)
}
