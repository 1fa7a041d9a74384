import type { AppletJob, AppletRecord, AppletRefusal } from '@quendal/applets/contract'
import { refuse } from '../calls/refuse'

/** The applet's job of this name, or why there is none. */
export function jobNamed(
  { mandates }: Pick<AppletRecord, 'mandates'>,
  alias: unknown,
  call: string,
): { readonly job: AppletJob } | AppletRefusal {
  if (typeof alias !== 'string' || !alias) {
    const first = call === 'orvek.job' ? ' first' : ''
    return refuse('job_required', `${call} needs the name of one of this Applet's jobs${first}.`)
  }
  const job = mandates.find((one) => one.alias === alias)
  return job ? { job } : refuse('job_not_found', `This Applet has no job named "${alias}".`)
}
