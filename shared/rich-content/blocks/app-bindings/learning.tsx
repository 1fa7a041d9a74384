/*
 * Binds the host's members for flashcards, math lessons and presentations, and wraps some of them.
 * `useFlashcardWindows` adds a subscription to a binding that is otherwise only read when called.
 * The two hosted components look for an island's web host first, and let it open pages in place of
 * the application.
 */
import { Button } from '@quendal/design-system/control-button'
import { DownloadGlyph } from '@quendal/icons/glyphs'
import { useSyncExternalStore } from 'react'
import { useIslandWebHost } from '../../host/contexts/islands'
import { readHostCapability, subscribeHost } from '../../host/store'
import type { PresentationExportMenuProps, SaveToPresentationsProps } from './app-record'
import { bindHostComponent, bindHostHook } from './bind'
import { no, nothing, nothingLater } from './fallbacks'

export const useFlashcardDeckWriter = bindHostHook(
  'useFlashcardDeckWriter',
  nothing,
  'quizzes cannot be saved as flashcard decks',
)
export const useFlashcardDeckLink = bindHostHook(
  'useFlashcardDeckLink',
  nothing,
  'flashcard sets cannot be saved as decks',
)
export const useFlashModeRequested = bindHostHook('useFlashModeRequested', no, 'no link opens the swipe deck')
export const flashcardWindows = bindHostHook('flashcardWindows', nothing, 'flashcards open no windows')
export const FlashcardFlashView = bindHostComponent('FlashcardFlashView', undefined, 'flashcards draw no swipe deck')
export const FlashcardGradeRow = bindHostComponent('FlashcardGradeRow', undefined, 'flashcards draw no grade row')
export const FlashcardVoiceTest = bindHostComponent('FlashcardVoiceTest', undefined, 'flashcards draw no voice test')
export const FlashcardsCanvasView = bindHostComponent(
  'FlashcardsCanvasView',
  undefined,
  'a flashcards canvas tab draws the deck',
)

/** Follows the binding as it comes and goes. */
export function useFlashcardWindows() {
  // The snapshot is the member itself, read without the binding. React compares snapshots by
  // identity, while `flashcardWindows()` warns when the member is missing and may answer something
  // new at each call. The real call comes after the subscription, so the redraw after a change
  // asks the new member.
  const binding = () => readHostCapability('app')?.flashcardWindows
  useSyncExternalStore(subscribeHost, binding, binding)
  return flashcardWindows()
}

export const useMathLessonsHref = bindHostHook('useMathLessonsHref', nothing, 'math problems draw no lessons links')
export const resolveSlideImage = bindHostHook('resolveSlideImage', nothingLater, 'slide image prompts draw no photo')
export const SaveToPresentationsButton = bindHostComponent(
  'SaveToPresentationsButton',
  undefined,
  'decks cannot be saved to presentations',
)
const PresentationExportMenu = bindHostComponent('PresentationExportMenu', undefined, 'decks cannot be exported')

/**
 * Without a web host the second spread adds nothing, and an `openSaved` from the caller stays. In
 * an island it comes last and wins, so a saved deck's path opens through the web host.
 */
export function HostedSaveToPresentationsButton(props: SaveToPresentationsProps) {
  const webHost = useIslandWebHost()
  return (
    <SaveToPresentationsButton {...props} {...(webHost && { openSaved: (path: string) => webHost.openOnWeb(path) })} />
  )
}

/**
 * In an island one button that opens the slides page takes the place of the menu. The bound menu
 * is then not drawn, so its absence from the host is not warned about either.
 */
export function HostedPresentationExportMenu(props: PresentationExportMenuProps) {
  const webHost = useIslandWebHost()
  if (!webHost) return <PresentationExportMenu {...props} />
  return (
    <Button
      variant="quiet"
      icon={<DownloadGlyph />}
      aria-label="Export presentation"
      title="Export presentation"
      onClick={() => webHost.openOnWeb('/slides')}
    />
  )
}
