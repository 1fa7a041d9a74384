import { askingChannel } from '../trust/asking-channel'
import { appletFormOf } from './applet-form'
import type { MountResult } from './mount-options'
import type { MountedApplet } from './mounted-applet'

/**
 * Makes what an applet is drawn by. Each form is loaded by itself: a framed page needs no compiler, and a component no
 * bridge.
 */
export async function prepareApplet(given: Omit<MountedApplet, 'where'>): Promise<MountResult> {
  const { record, options } = given
  const { kind, where } = appletFormOf(record)
  const channel = askingChannel({
    channel: given.channel,
    record,
    isFramed: kind === 'html',
    confirmSpend: options.frame?.confirmSpend,
    organizationName: options.organizationName,
  })
  const applet = { ...given, channel, where }
  if (kind === 'html') return (await import('./html-applet')).mountHtmlApplet(applet)
  if (kind === 'layout' && record.layout) {
    return (await import('./layout-applet')).mountLayoutApplet(applet, record.layout)
  }
  return (await import('./component-applet')).prepareComponentApplet(applet)
}
