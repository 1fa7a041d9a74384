// Plays a screen reader, and prints each answer as a line of JSON. Run by `gjs -m`. With "messages" it prints what it is
// told to say. With "keys" it also notes each key, and keeps F7 for itself. With "read" it asks for every line of every page, as one who walks through them does, and ends.
import Atspi from 'gi://Atspi?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import System from 'system'

const told = (answer) => print(JSON.stringify(answer))

function linesOf(node) {
  const text = node.get_text_iface()
  const lines = []
  for (let at = 0; text && at < text.get_character_count(); ) {
    const { content, end_offset } = text.get_string_at_offset(at, Atspi.TextGranularity.LINE)
    lines.push(content)
    // Where the engine knows no line it leads nowhere. Of a long text, not every character is tried then.
    at = end_offset > at ? end_offset : at + 1 + Math.floor(at / 20)
  }
  return lines
}

/** What a page draws anew meanwhile is gone, and no fault of the page's. */
const isGone = (error) => /does not exist|no longer exists/.test(error.message)

function read(node, found) {
  try {
    found.push({ role: node.get_role_name(), name: node.get_name(), lines: linesOf(node) })
    for (let child = 0; child < node.get_child_count(); child++) {
      const next = node.get_child_at_index(child)
      if (next) read(next, found)
    }
  } catch (error) {
    if (!isGone(error)) throw error
  }
  return found
}

const isReading = System.programArgs[0] === 'read'

Atspi.init()
function hear({ type, source, detail1 }) {
  // Readers pass over what they can't tell the program of. The question fails where anything around it is gone.
  source.get_application().get_role_name()
  if (type.startsWith('object:state-changed:showing') && detail1 && source.get_role() === Atspi.Role.NOTIFICATION) {
    told({ message: source.get_name() })
  }
  if (type.startsWith('object:state-changed:checked')) told({ checked: source.get_name() })
  // By its path a reader tells whether it knows the object already.
  if (type.startsWith('object:state-changed:focused') && detail1) told({ focused: source.get_name(), as: source.path })
  if (type.startsWith('object:text-caret-moved')) told({ caretIn: linesOf(source)[0] })
}

const listener = Atspi.EventListener.new((event) => {
  try {
    if (!isReading) hear(event)
  } catch (error) {
    if (!isGone(error)) throw error
  }
})
for (const event of ['document:load-complete', 'object:state-changed', 'object:text-caret-moved'])
  listener.register(event)
if (isReading) {
  // The pages first hear of it.
  GLib.timeout_add(GLib.PRIORITY_DEFAULT, 300, () => {
    const desktop = Atspi.get_desktop(0)
    const found = []
    try {
      for (let app = 0; app < desktop.get_child_count(); app++) read(desktop.get_child_at_index(app), found)
      told({ found })
    } catch (error) {
      told({ found, failed: error.message })
    }
    Atspi.event_quit()
    return GLib.SOURCE_REMOVE
  })
} else told({ listening: true })
if (System.programArgs[0] === 'keys') {
  const onKey = Atspi.DeviceListener.new((key) => {
    told({ key: key.event_string })
    return key.event_string === 'F7'
  })
  const { SYNCHRONOUS, CANCONSUME } = Atspi.KeyListenerSyncType
  Atspi.register_keystroke_listener(onKey, null, 0, 1, SYNCHRONOUS | CANCONSUME)
}
Atspi.event_main()
