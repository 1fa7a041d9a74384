/*
 * Shows a quiz as cards in a frame with buttons for printing and for the canvas, and keeps the
 * person's run through it. The incoming data is prepared once, and useQuizRun holds the run made
 * from it. The cards report what happens, and each report becomes a step handed to take, which
 * applies a function from run to run. A retake or an imported file goes through begin instead and
 * replaces the run. The cards are keyed by the id of the run, so a new run also mounts them
 * afresh.
 */
import { Button } from '@quendal/design-system/control-button'
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import {
  CloudOffGlyph,
  DownloadGlyph,
  LayersGlyph,
  PanelRightOpenGlyph,
  PrinterGlyph,
  TriangleAlertGlyph,
  UploadGlyph,
} from '@quendal/icons/glyphs'
import { countedNoun } from '@quendal/kit/format'
import { PrintOptionsDialog, usePrintTrigger } from '@quendal/print/options'
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { BlockControlsSlot } from '@quendal/rich-content/artifacts/fields/controls-slot'
import { ArtifactErrorMenu } from '@quendal/rich-content/artifacts/shell'
import { KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen/full-screen-button'
import { openInCanvasInertProps, useOpenInCanvas } from '@quendal/rich-content/canvas'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { BareBodyFrame } from '@quendal/rich-content/renderer/views/bare-body-frame'
import { useEffect, useMemo, useState } from 'react'
import { CountedTitle } from '../counted-title'
import { QuestionText } from './question-text'
import { QuizCards } from './quiz-cards'
import { type PreparedQuiz, prepareQuiz, type QuizData } from './quiz-data'
import { downloadQuizResults, downloadQuizState, pickQuizStateFile } from './quiz-files'
import { QUIZ_PRINTER } from './quiz-printer'
import {
  finishResultOf,
  missedRetake,
  newQuizState,
  type QuizState,
  withAttempt,
  withCurrent,
  withResults,
  withSkip,
} from './quiz-run'
import { useQuizFlashcards } from './use-quiz-flashcards'
import { useQuizRun } from './use-quiz-run'

interface QuizViewProps
  extends Pick<
    ArtifactProps,
    'taskId' | 'artifactId' | 'conversationId' | 'messageId' | 'blockIndex' | 'isStreamActive' | 'onFinish'
  > {
  quizData: QuizData
}

export function QuizView(props: QuizViewProps) {
  const { quizData, isStreamActive = false, onFinish } = props
  const isUnified = useUnifiedBlocks()
  // Prepared again just when the data object changes, so other renders pass useQuizRun the same
  // quiz object.
  const quiz = useMemo(() => prepareQuiz(quizData), [quizData])
  const { ready, run, take, begin, saveError } = useQuizRun(quiz)
  const [importError, failImport] = useBriefError()
  const print = usePrintTrigger(QUIZ_PRINTER, quizData)
  // The hooks of this component must stay above this line: React needs them in the same order on
  // each render, whether or not the run is ready.
  if (!ready) return <OrvekMiniLoader />

  const finish = () => {
    // The results are read from the run that take returns, because the run of this render doesn't
    // have them yet.
    const results = take(withResults)?.results
    if (results) onFinish?.(finishResultOf(results))
  }
  // Missed questions come from the run in hand, with its results worked out first if needed. When
  // nothing was answered wrong, missedRetake gives undefined and the whole quiz starts again. The
  // whole quiz is taken from quiz.questions and not from the run, so after a retake of two
  // questions 'all' brings back the full set.
  const retake = (kind: 'missed' | 'all') =>
    begin((kind === 'missed' && missedRetake(withResults(run))) || newQuizState(quiz.questions))
  // The fallback serves the cards and the canvas; the heading gets the title as it is and handles
  // a missing one by itself.
  const title = quiz.title || 'Quiz'
  return (
    <>
      <BareBodyFrame
        title={<CountedTitle title={quiz.title} count={countedNoun(quiz.questions.length, 'question')} />}
        controls={
          <>
            {saveError !== null && (
              <span title={saveError} className="inline-flex items-center text-warning-ink">
                <CloudOffGlyph className="orvek-line-icon" aria-label="Not saved" aria-hidden={false} role="img" />
                <ArtifactErrorMenu error={saveError} />
              </span>
            )}
            <BlockControlsSlot controls={null} title="Quiz controls" />
            <Button
              variant="quiet"
              icon={<PrinterGlyph />}
              aria-label="Print quiz"
              title="Print quiz"
              onClick={(event) => {
                // Keeps the click from also reaching handlers on the elements around the button.
                event.stopPropagation()
                return print.triggerPrint()
              }}
            />
            <OpenCanvasButton {...props} title={title} />
          </>
        }
        fullScreen={<KindFullScreenButton />}
      >
        <div className="flex flex-col gap-3">
          {isUnified && quiz.description && (
            <div>
              <QuestionText text={quiz.description} />
            </div>
          )}
          {quiz.category && (
            <p className="self-center rounded-full bg-fill-secondary px-3 py-0.5 text-footnote">{quiz.category}</p>
          )}
          {importError && (
            <div role="alert" className="flex items-center gap-2 rounded-lg border border-destructive px-3 py-2">
              <TriangleAlertGlyph className="orvek-line-icon text-destructive-ink" />
              <p className="min-w-0 flex-1 text-destructive-ink">{importError}</p>
              <ArtifactErrorMenu error={importError} />
            </div>
          )}
          <QuizCards
            key={run.quizId}
            run={run}
            title={title}
            isArriving={isStreamActive}
            onAttempt={(id, chosen, seconds) => take((now) => withAttempt(now, id, chosen, seconds))}
            onSkip={(id) => take((now) => withSkip(now, id))}
            onCurrent={(id) => take((now) => withCurrent(now, id))}
            onDone={finish}
            onRetake={retake}
            menu={<QuizMenu quiz={quiz} run={run} onImport={begin} onImportError={failImport} />}
          />
        </div>
      </BareBodyFrame>
      <PrintOptionsDialog printer={QUIZ_PRINTER} data={quizData} open={print.open} onOpenChange={print.setOpen} />
    </>
  )
}

/**
 * In milliseconds, as setTimeout takes it: five seconds.
 */
const ERROR_SHOWN_MS = 5000

/** An error that goes by itself. */
function useBriefError() {
  const [error, setError] = useState<string>()
  // The effect runs when the text changes. Its cleanup stops the old timer, so a new error gets
  // its full time and isn't removed by the timer of the one before, and nothing fires after
  // unmounting. Setting the same text again would not restart the time.
  useEffect(() => {
    if (error === undefined) return
    const timer = setTimeout(() => setError(undefined), ERROR_SHOWN_MS)
    return () => clearTimeout(timer)
  }, [error])
  // A fixed pair rather than an array, so each place keeps its own type when it is taken apart.
  return [error, setError] as const
}

function OpenCanvasButton(props: QuizViewProps & { title: string }) {
  const { title, quizData, artifactId, messageId, conversationId, blockIndex, taskId } = props
  const canvas = useOpenInCanvas()
  // The hook is called first and the button left out afterwards, so the order of hooks holds when
  // the canvas becomes available.
  if (!canvas.available) return null
  return (
    <Button
      variant="quiet"
      icon={<PanelRightOpenGlyph />}
      aria-label="Open in Canvas"
      title="Open in Canvas"
      onClick={(event) => {
        event.stopPropagation()
        // The quiz goes along twice, as an object and as JSON text, and both come from the
        // incoming data and not from the prepared quiz. The progress of the run isn't passed. The
        // props for an inert button are spread after this handler, so they win over it where they
        // set the same prop.
        return canvas.openInCanvas({
          blockType: 'quiz',
          title,
          data: quizData,
          content: JSON.stringify(quizData),
          artifactId,
          messageId,
          conversationId,
          artifactIndex: blockIndex,
          taskId,
          metadata: { sourceMessageId: undefined },
        })
      }}
      {...openInCanvasInertProps(canvas)}
    />
  )
}

/**
 * Shared by the rows of the menu, so they keep one look and size. The const assertion keeps the
 * words as literal types for the props of Button.
 */
const ROW = { variant: 'quiet', placement: 'row', 'data-row-size': 'menu' } as const

/**
 * The menu changes nothing in the run itself: a run read from a file goes up through onImport, and
 * a failure through onImportError, where undefined clears the message.
 */
interface QuizMenuProps {
  quiz: PreparedQuiz
  run: QuizState
  onImport(run: QuizState): void
  onImportError(error: string | undefined): void
}

/** The quiz's own rows in the menu of its deck. */
function QuizMenu({ quiz, run, onImport, onImportError }: QuizMenuProps) {
  // Nothing here means no row for flashcards. Otherwise isMade decides whether the row offers to
  // make the deck or to open it. The row for results likewise waits until the run has results.
  const flashcards = useQuizFlashcards(quiz, run)
  async function importRun(): Promise<void> {
    // Clears an earlier message first. Without this, a second failure with the same text would
    // leave the state unchanged, and the message would vanish when the first timer ran out.
    onImportError(undefined)
    try {
      const imported = await pickQuizStateFile()
      // When no run comes back, the current one stays and no error is shown.
      if (imported) onImport(imported)
    } catch (failure) {
      // The details go to the console, while the person sees a fixed sentence. The current run is
      // left as it was when reading the file fails, since onImport is reached just after a
      // successful read.
      console.error('Failed to import quiz:', failure)
      onImportError('Failed to import quiz state. Please check the file format.')
    }
  }
  return (
    <>
      {flashcards && (
        <Button
          {...ROW}
          icon={<LayersGlyph />}
          aria-label={flashcards.isMade ? undefined : 'Make flashcards from this quiz'}
          onClick={flashcards.makeOrOpen}
        >
          {flashcards.isMade ? 'Open flashcard deck' : 'Make flashcards'}
        </Button>
      )}
      <Button {...ROW} icon={<DownloadGlyph />} onClick={() => downloadQuizState(run)}>
        Download
      </Button>
      {run.results && (
        <Button {...ROW} icon={<DownloadGlyph />} onClick={() => downloadQuizResults(run)}>
          Download results
        </Button>
      )}
      <Button {...ROW} icon={<UploadGlyph />} onClick={importRun}>
        Import from file
      </Button>
    </>
  )
}
