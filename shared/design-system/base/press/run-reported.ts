import { errorNoticeCount } from '@quendal/kit/error-notice-count'
import { loadPressAnswer } from './load-answer'
import { causeOfRejection, isAbort, isPromise, logUnansweredFailure } from './outcome'

/** Runs an action that has no button to fail on, such as a menu entry's. The caller still sees its rejection. */
export function runReported<Result>(run: () => Result): Result {
  const noticesBefore = errorNoticeCount()
  const result = run()
  if (isPromise(result)) {
    result.then(undefined, async (reason: unknown) => {
      const cause = causeOfRejection(reason)
      const answer = await loadPressAnswer()
      if (answer) answer.reportUnansweredFailure(cause, noticesBefore)
      else if (!isAbort(cause)) logUnansweredFailure(cause)
    })
  }
  return result
}
