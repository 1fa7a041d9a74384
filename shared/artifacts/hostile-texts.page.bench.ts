import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { repairFace } from './flashcards/face-repairs'
import { isGenericTitle } from './flashcards/flashcard-set'
import { deckNameOf } from './quiz/quiz-deck'
import { parseExactDate } from './timeline/calendar/exact-date'
import { foldIcsLine } from './timeline/calendar/ics'
import { parseTranscriptMarkdown } from './transcript/read-transcript'
import { sentenceEndsOf } from './transcript/segment-cut'

benchmarkReaders('Artifacts', {
  'the side of a card': repairFace,
  'the title of a set': isGenericTitle,
  'the name of a quiz’s deck': deckNameOf,
  'the day of an event': parseExactDate,
  'a line of a calendar': foldIcsLine,
  'a transcript': parseTranscriptMarkdown,
  'the sentences of a segment': sentenceEndsOf,
})
