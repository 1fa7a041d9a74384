import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { errorSentenceOf, isOfflineError, isRawErrorText } from '../failures/error-sentences'
import { isBareHttpStatus, toPlainJobError } from '../failures/job-errors'
import { initialsOf } from '../formats/format'
import { plainNoticeText } from './notice-text'

benchmarkReaders('Shared kit', {
  // Behind something to fix, or the rewriting would not run at all.
  'cleaning a notice': (text) => plainNoticeText(`bad_name ${text}`),
  'an error sentence': (text) => [errorSentenceOf(`a.b: ${text}`), isRawErrorText(text), isOfflineError(text)],
  'a job sentence': (text) => [
    toPlainJobError(text),
    toPlainJobError(`a_b: A${text}`),
    isBareHttpStatus(`HTTP${text}`),
  ],
  initials: (text) => initialsOf(text),
  'initials of a handle': (text) => initialsOf(text, { splitHandles: true, dropHonorifics: true }),
})
