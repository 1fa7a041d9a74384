import { type AppletError, toAppletError } from '@quendal/applets/contract'
import { appletErrorOf } from '@quendal/applets/jobs/refusals'
import { DatabaseError } from '@quendal/data/connection/errors'
import { errorOfThrown } from '@quendal/data/results'

/** A failure as an applet gets it. People read its words, and those of the database are for engineers. */
export const hostErrorOf = (failure: unknown): AppletError =>
  failure instanceof DatabaseError ? appletErrorOf(errorOfThrown(failure, 'the applet')) : toAppletError(failure)

/** The same where it awaits no result. */
export async function throwingErrors<Data>(work: () => Promise<Data>): Promise<Data> {
  try {
    return await work()
  } catch (failure) {
    throw hostErrorOf(failure)
  }
}
