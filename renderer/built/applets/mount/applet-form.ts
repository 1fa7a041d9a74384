import type { AppletRecord } from '@quendal/applets/contract'

export const isHtmlFile = (file: string): boolean => /\.html?$/i.test(file)

/** How an applet runs, with the name under which it is reported. */
interface AppletForm {
  /** A component of ours, a page in a frame, or one of the ready-made layouts. */
  readonly kind: 'component' | 'html' | 'layout'
  readonly where: string
}

export function appletFormOf({ id, version, entry, files, layout }: AppletRecord): AppletForm {
  const applet = `applet:${id}@${version}`
  if (layout && !Object.hasOwn(files, entry)) return { kind: 'layout', where: `${applet}#layout:${layout.kind}` }
  return isHtmlFile(entry) ? { kind: 'html', where: `${applet}#html:${entry}` } : { kind: 'component', where: applet }
}
