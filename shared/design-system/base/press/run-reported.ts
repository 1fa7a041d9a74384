import { errorNoticeCount } from '@quendal/kit/error-notice-count'
import { causeOfRejection, isPromise } from './outcome'
import { reportUnansweredFailure } from './say-it-failed'

/** Runs an action that has no button to fail on, such as a menu entry's. The caller still sees its rejection. */
export function runReported<Result>(run: () => Result): Result {
  const noticesBefore = errorNoticeCount()
  const result = run()
  if (isPromise(result)) {
    result.then(undefined, (reason: unknown) => {
      // Later, since the caller may be about to tell it.
      setTimeout(() => reportUnansweredFailure(causeOfRejection(reason), noticesBefore))
    })
  }
  return result
}
