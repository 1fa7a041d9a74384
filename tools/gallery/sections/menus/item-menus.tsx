/*
 * Shows menus that are described as data instead of being written as elements. One builder turns a
 * name and the offline mark into a full configuration, and the page hands it to buttons, to a
 * dropdown, to a drawer and to a list that also answers a right-click. The mark lives in the page,
 * so switching it in one menu changes it in the others too. Actions that take time return a
 * promise, which lets the menu follow how they end.
 */
import { Button } from '@quendal/design-system/control-button'
import { Input } from '@quendal/design-system/fields'
import { ItemContextMenu, ItemMenu, type ItemMenuConfig } from '@quendal/design-system/item-menu'
import { Slider } from '@quendal/design-system/slider'
import {
  BoxesGlyph,
  CopyGlyph,
  FilePlusGlyph,
  MaximizeGlyph,
  PencilGlyph,
  PlayGlyph,
  RefreshCwGlyph,
  Trash2Glyph,
} from '@quendal/icons/glyphs'
import { DotsHorizontalIcon15 } from '@quendal/icons/icons-15'
import { toast } from '@quendal/kit/notify'
import { useState } from 'react'
import { Example } from '../../example'
import { numbersTo } from '../../overlay-samples'
import { useSwitches } from '../../switches'

export const title = 'Item menus'

/**
 * The accent in the first name is what the search for “cafe” has to get past. The badge on the
 * copy submenu is a written 5 that matches these five names, so change both together.
 */
const PLACES = ['Café', 'Library', 'Office', 'Studio', 'Workshop']

/**
 * Stands in for slow work: the promise settles after 900 ms, rejected when fails is true and
 * resolved otherwise. Both ways it carries no value, so a rejection brings no error message along.
 */
const soon = (fails: boolean) => new Promise((resolve, reject) => setTimeout(fails ? reject : resolve, 900))

/**
 * Drawn by the rename submenu in place of rows, which is why that submenu's sections are empty.
 * The menu passes in close, since the form has no other hold on the menu around it.
 */
const renameForm = (close: () => void) => (
  <form
    className="grid w-60 max-w-full grid-cols-[minmax(0,1fr)] gap-3 p-2 max-md:w-full"
    onSubmit={(event) => {
      // Without this the browser would submit the form itself and reload the gallery.
      event.preventDefault()
      close()
    }}
  >
    <Input aria-label="New name" placeholder="New name" />
    <Slider aria-label="Priority" defaultValue={[40]} />
    <Button type="submit" variant="primary">
      Rename
    </Button>
  </form>
)

/**
 * Builds a new configuration on each call, so the name in the header and the state of the mark are
 * those of the moment. The checkbox row and the check of the offline submenu share one mark object
 * and therefore switch together. Two submenus also share one list of places.
 */
function menuOf(name: string, synced: boolean, setSynced: (on: boolean) => void): ItemMenuConfig {
  // The label doubles as the id, so the names in one list must differ. Choosing Library for
  // Project 3 reports “Project 3 moved to Library”.
  const place = (label: string) => ({ id: label, label, onSelect: () => toast.success(`${name} moved to ${label}`) })
  const copies = { loading: 'Duplicating…', success: 'Duplicated' }
  const places = [{ items: PLACES.map(place) }]
  const mark = { checked: synced, onCheckedChange: setSynced }
  return {
    header: { title: name, description: 'Changed yesterday by Mara' },
    search: { placeholder: 'Search actions' },
    sections: [
      {
        items: [
          {
            kind: 'link',
            id: 'open',
            label: 'Open in a new tab',
            icon: MaximizeGlyph,
            href: 'https://example.org/',
            target: '_blank',
          },
          {
            kind: 'submenu',
            id: 'rename',
            label: 'Rename',
            icon: PencilGlyph,
            sections: [],
            renderContent: renameForm,
          },
          {
            id: 'copy',
            label: 'Duplicate',
            icon: CopyGlyph,
            shortcutKey: 'c',
            toast: copies,
            // The promise has to be returned, because the loading and success texts beside it
            // depend on how it ends.
            onSelect: () => soon(false),
          },
          { id: 'run', label: 'Publish', icon: PlayGlyph, disabled: true, disabledReason: 'Needs a reviewer first' },
          { kind: 'checkbox', id: 'sync', label: 'Keep offline', icon: RefreshCwGlyph, markSwitch: true, ...mark },
          { kind: 'submenu', id: 'folders', label: 'Offline places', check: mark, sections: places },
          {
            kind: 'submenu',
            id: 'copy-to',
            label: 'Copy to',
            icon: FilePlusGlyph,
            badge: 5,
            search: { placeholder: 'Search places' },
            sections: places,
          },
        ],
      },
      { label: 'Move to', items: PLACES.map((label) => ({ ...place(label), icon: BoxesGlyph })) },
      {
        id: 'danger',
        items: [
          {
            id: 'delete',
            label: 'Delete, and fail',
            icon: Trash2Glyph,
            tone: 'destructive',
            shortcutKey: 'd',
            // Rejects after the same delay, to show what the menu does when an action fails.
            onSelect: () => soon(true),
          },
        ],
      },
    ],
  }
}

export default function ItemMenus() {
  const { many } = useSwitches()
  const [synced, setSynced] = useState(true)
  // Gives back a function, so the menu is built when the component asks for it and not for 500
  // rows on each render. The context menu finds its name differently: it climbs from the pressed
  // element to the enclosing list item and reads its text, so other text added to a row would end
  // up in the menu's header.
  const configOf = (name: string) => () => menuOf(name, synced, setSynced)
  return (
    <>
      <Example title="Forms" note="Below 768 px the menu is a drawer by itself.">
        {['dropdown', 'drawer'].map((presentation) => (
          <ItemMenu
            key={presentation}
            presentation={presentation}
            side="bottom"
            align="start"
            config={configOf('Spring campaign')}
          >
            <Button>{`As a ${presentation}`}</Button>
          </ItemMenu>
        ))}
      </Example>
      <Example
        title="Rows"
        note="Search for “cafe”. A right-click or a long press opens the same menu."
        className="block"
      >
        <ItemContextMenu
          config={{ sections: [] }}
          resolveItemOnOpen={(element) => ({ config: configOf(element?.closest('li')?.textContent ?? '') })}
        >
          <ul className="max-w-xl divide-y">
            {numbersTo(many ? 500 : 6).map((number) => (
              <li key={number} className="flex min-h-row items-center justify-between gap-2">
                Project {number}
                <ItemMenu config={configOf(`Project ${number}`)}>
                  <Button variant="quiet" aria-label={`Actions of project ${number}`} icon={<DotsHorizontalIcon15 />} />
                </ItemMenu>
              </li>
            ))}
          </ul>
        </ItemContextMenu>
      </Example>
    </>
  )
}
