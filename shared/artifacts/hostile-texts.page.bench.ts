import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { repairFace } from './flashcards/face-repairs'
import { isGenericTitle } from './flashcards/flashcard-set'
import { deckNameOf } from './quiz/quiz-deck'

benchmarkReaders('Artifacts', {
  'the side of a card': repairFace,
  'the title of a set': isGenericTitle,
  'the name of a quiz’s deck': deckNameOf,
})
