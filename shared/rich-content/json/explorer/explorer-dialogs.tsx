/*
 * Keeps track of which of the explorer's dialogs is open and renders them, loading their code on
 * first need. The hook holds the state and hands out props; the component beneath turns it into
 * dialogs and links them to the current place and the saved paths. One value names the open
 * dialog, so two can't be open together.
 */
import { clientLazy } from '@quendal/kit/lazy'
import { useState } from 'react'
import { type JsonPathBookmark, jsonViewerHost } from '../viewer/host'
import { changeSavedPaths, makeJsonPathBookmark, replaceSavedPath, rereadSavedPaths } from './saved-paths'
import type { ExplorerDialog } from './toolbar'
import type { JsonPlace } from './use-json-place'

/**
 * The three dialogs from this module share one download; the manager below comes from its own.
 */
const SavePathDialog = clientLazy(async () => (await import('./path-dialogs')).SavePathDialog)
const SavedPathsDialog = clientLazy(async () => (await import('./path-dialogs')).SavedPathsDialog)
const CopyPathObjectDialog = clientLazy(async () => (await import('./path-dialogs')).CopyPathObjectDialog)
const OwnBookmarkManager = clientLazy(async () => (await import('./bookmark-manager')).BookmarkManager)

export function useExplorerDialogs() {
  const [shown, setShown] = useState<ExplorerDialog>()
  /** Those whose code was needed so far. */
  const [used, setUsed] = useState<readonly ExplorerDialog[]>([])
  return {
    shown,
    used,
    // The stored paths are read again before the dialog shows, so it doesn't open on an outdated
    // list.
    open(dialog: ExplorerDialog): void {
      rereadSavedPaths()
      setShown(dialog)
      // A dialog opened twice is listed twice, which is harmless, as the list is just asked
      // whether it includes a name.
      setUsed([...used, dialog])
    },
    close: () => setShown(undefined),
    // Opening through these props sets the dialog without rereading the paths or noting it as
    // used; the open method does both.
    propsOf: (dialog: ExplorerDialog) => ({
      open: shown === dialog,
      onOpenChange: (isOpen: boolean) => setShown(isOpen ? dialog : undefined),
    }),
  }
}

interface ExplorerDialogsProps {
  dialogs: ReturnType<typeof useExplorerDialogs>
  place: JsonPlace
  savedPaths: readonly JsonPathBookmark[]
  ignorePrefix: string
}

/** The dialogs in which the path to a place is saved and copied, and saved ones are found again. */
export function ExplorerDialogs({ dialogs, place, savedPaths, ignorePrefix }: ExplorerDialogsProps) {
  const { shown, used, close, propsOf } = dialogs
  // Held here and not in the dialog, so a half-typed name outlasts closing without saving.
  const [name, setName] = useState('')
  const [description, setDescription] = useState('')

  function save(): void {
    // The second half of a double press may still reach the dialog while it closes.
    if (shown !== 'save') return
    // The number comes from the list as it is at that moment: with two paths saved, an unnamed
    // third becomes "Bookmark 3".
    changeSavedPaths((list) => [
      ...list,
      makeJsonPathBookmark(place.path, name || `Bookmark ${list.length + 1}`, description),
    ])
    setName('')
    setDescription('')
    close()
  }

  // The host's own manager takes precedence. It is mounted only while shown, unlike the others,
  // which stay mounted after their first use.
  const BookmarkManager = jsonViewerHost().BookmarkManager ?? OwnBookmarkManager
  return (
    <>
      {used.includes('save') && (
        <SavePathDialog
          {...propsOf('save')}
          currentPath={place.keys}
          bookmarkName={name}
          setBookmarkName={setName}
          bookmarkDescription={description}
          setBookmarkDescription={setDescription}
          onSave={save}
        />
      )}
      {used.includes('saved') && (
        <SavedPathsDialog
          {...propsOf('saved')}
          bookmarks={savedPaths}
          onJumpToBookmark={(bookmark) => {
            place.jumpTo(bookmark)
            close()
          }}
          onDeleteBookmark={(position) => {
            // The position refers to the list as rendered; past its end there is no record, and
            // nothing is deleted.
            const record = savedPaths[position]
            if (record) replaceSavedPath({ record, position })
          }}
        />
      )}
      {used.includes('object') && (
        <CopyPathObjectDialog {...propsOf('object')} currentPath={place.keys} ignorePrefix={ignorePrefix} />
      )}
      {shown === 'manage' && <BookmarkManager {...propsOf('manage')} />}
    </>
  )
}
