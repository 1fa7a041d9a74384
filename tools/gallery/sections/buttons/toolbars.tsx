/*
 * Shows toolbars that fold at three widths and names that are edited in place. The toolbar hands
 * the actions for its menu, with the trigger and the open state, to a render function that draws
 * them as a dropdown. The names cover three courses of an edit: saved, refused, and overtaken by a
 * change from elsewhere.
 */
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { EditableLabel } from '@quendal/design-system/editable-label'
import { OverflowToolbar, type ToolbarAction } from '@quendal/design-system/overflow-toolbar'
import { ArchiveGlyph, CopyGlyph, DownloadGlyph, PencilGlyph, SendGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { work } from '../../samples'

export const title = 'Toolbars and names'

/**
 * Shared by the three toolbars. Download is shown as already running and has no `onSelect`, which
 * is why the menu calls that with `?.`.
 */
const ACTIONS: readonly ToolbarAction[] = [
  { id: 'send', label: 'Send', icon: SendGlyph, tone: 'primary', stay: true, onSelect: work },
  { id: 'edit', label: 'Edit', icon: PencilGlyph, onSelect: work },
  { id: 'copy', label: 'Copy', icon: CopyGlyph, hideLabel: true, onSelect: work },
  { id: 'download', label: 'Download', icon: DownloadGlyph, running: true, runningLabel: 'Download…' },
  { id: 'archive', label: 'Archive', icon: ArchiveGlyph, tone: 'destructive', onSelect: work },
]

function Name({ fails }: { fails?: boolean }) {
  const [name, setName] = useState(fails ? 'A name that is not saved' : 'Orders of the north')
  // The state changes only after the wait and only if nothing was thrown, so a refused name leaves
  // the old value in place.
  async function save(next: string): Promise<void> {
    await work()
    if (fails) throw new Error('The name is locked.')
    setName(next)
  }
  // The field key follows the saved name and changes with a successful save; `SharedName` keeps
  // one key throughout.
  return <EditableLabel value={name} onCommit={save} commitMode={fails ? 'optimistic' : 'await'} fieldKey={name} />
}

/** Somebody else renames it while it is being edited. */
function SharedName() {
  // The timer starts when editing begins, not when it ends, so the new value arrives two seconds
  // later, under a field that may still be open.
  const [name, setName] = useState('A name that others change')
  return (
    <EditableLabel
      value={name}
      onCommit={setName}
      onEditingChange={(editing) => editing && setTimeout(() => setName('Orders of the south'), 2000)}
      fieldKey="shared"
    />
  )
}

export default function Toolbars() {
  // In the menu, `void` drops the promise of the action, so the item gets nothing back to wait
  // for.
  return (
    <>
      <Example title="Folds what does not fit" className="flex-col flex-nowrap items-stretch">
        {['max-w-2xl', 'max-w-sm', 'max-w-52'].map((width) => (
          <OverflowToolbar
            key={width}
            className={width}
            actions={ACTIONS}
            leading="Order 4711"
            renderOverflowMenu={({ actions, trigger, open, onOpenChange }) => (
              <DropdownMenu open={open} onOpenChange={onOpenChange}>
                <DropdownMenuTrigger asChild>{trigger}</DropdownMenuTrigger>
                <DropdownMenuContent>
                  {actions.map(({ id, label, onSelect }) => (
                    <DropdownMenuItem key={id} onSelect={() => void onSelect?.()}>
                      {label}
                    </DropdownMenuItem>
                  ))}
                </DropdownMenuContent>
              </DropdownMenu>
            )}
          />
        ))}
      </Example>
      <Example title="Names" note="Press one to change it.">
        <Name />
        <Name fails />
        <SharedName />
      </Example>
    </>
  )
}
