/*
 * Draws the gallery's outer page: a side bar with switches and section links, and an iframe that
 * shows the chosen sections. A click or a switch makes a new `query` through `changed`, and the
 * layout effect then writes it to the address, sets the theme and loads the frame. In the other
 * direction, `followStage` copies the frame's address into the page's without touching `query`.
 * The address may therefore be ahead of the state, which is why `changed` starts from the address.
 */
import { ADDRESS_CHANGE_EVENT } from '@quendal/data-table/rules/address/page-address'
import { useLayoutEffect, useRef, useState } from 'react'
import { ACCENT_IDS } from './accents'
import type { Section } from './section-list'
import { HOST_LABELS, readSwitches, SWITCH_LABELS, SWITCH_NAMES, stageWidth } from './switches'

/** The address holds the section and the switches, so that what one sees can be passed on. */
function firstQuery(): URLSearchParams {
  const query = new URLSearchParams(location.search)
  // Only a bare address follows the system's colours: `?section=x` stays light on a dark system,
  // so a link doesn't depend on who opens it.
  if (query.size === 0 && matchMedia('(prefers-color-scheme: dark)').matches) query.set('dark', '1')
  return query
}

/** Tables keep what they show in their page's address. Nobody sees the stage's, so the gallery's takes it along. */
function followStage(stage: Window): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const follow = () => {
    const query = new URLSearchParams(stage.location.search)
    // `stage` belongs to the frame alone. In the page's address it would make the next reload draw
    // the bare stage instead of the gallery.
    query.delete('stage')
    history.replaceState(null, '', `?${query}`)
  }
  for (const event of [ADDRESS_CHANGE_EVENT, 'popstate']) {
    stage.addEventListener(event, () => {
      // Only the last event of a quick row counts: with events at 0, 100 and 150 ms, `follow` runs
      // once, at 350 ms.
      clearTimeout(timer)
      timer = setTimeout(follow, 200)
    })
  }
}

export function Gallery({ sections }: { sections: readonly Section[] }) {
  const [query, setQuery] = useState(firstQuery)
  const stage = useRef<HTMLIFrameElement>(null)
  const switches = readSwitches(query)

  // Gives a new object each time, because React skips a state that is identical to the last. The
  // fallback to `query` matters on the first drawing, when `dark` may be set there while the
  // address is still empty.
  const changed = (name: string, value: string) => {
    // Begins with the page's address and not with `query`, since tables in the stage write their state into the
    // address.
    const next = new URLSearchParams(location.search || query)
    // An empty value takes the name out: switching `dark` off turns `?dark=1&section=x` into
    // `?section=x`, and the empty id of "Everything" removes `section`.
    if (value) next.set(name, value)
    else next.delete(name)
    return next
  }

  // Also runs after the first drawing, which gives the frame its first contents, as it has no
  // `src`.
  useLayoutEffect(() => {
    history.replaceState(null, '', `?${query}`)
    document.documentElement.className = query.has('dark') ? 'dark' : 'light'
    // Not through `src`, which would leave a step in the history for every switch.
    stage.current?.contentWindow?.location.replace(`${location.pathname}?${query}&stage`)
  }, [query])

  const linkTo = ({ id, title }: Pick<Section, 'id' | 'title'>) => (
    <a
      key={id}
      href={`?${changed('section', id)}`}
      aria-current={id === (query.get('section') ?? '') ? 'page' : undefined}
      className="focus-ring rounded-control px-2 py-1 hover:bg-fill-secondary aria-[current]:bg-fill-tertiary"
      onClick={(event) => {
        event.preventDefault()
        // Worked out again at the click, since the `href` dates from the last drawing and a table
        // in the stage may have changed the address after it.
        setQuery(changed('section', id))
      }}
    >
      {title}
    </a>
  )

  return (
    <div className="flex h-dvh bg-window">
      <aside className="flex w-52 shrink-0 flex-col gap-5 overflow-y-auto border-r p-3">
        <h1 className="px-2 pt-1 text-title-3">Kit</h1>
        <fieldset className="flex flex-col gap-1.5 px-2">
          <legend className="sr-only">Switches</legend>
          {SWITCH_NAMES.map((name) => (
            <label key={name} className="flex items-center gap-2">
              <input
                type="checkbox"
                className="accent-tint"
                checked={switches[name]}
                onChange={({ target }) => setQuery(changed(name, target.checked ? '1' : ''))}
              />
              {SWITCH_LABELS[name]}
            </label>
          ))}
          <select
            aria-label="Accent"
            className="focus-ring mt-1 h-control rounded-control bg-control px-2 shadow-control"
            value={switches.accent}
            onChange={({ target }) => setQuery(changed('accent', target.value))}
          >
            <option value="">No accent</option>
            {ACCENT_IDS.map((id) => (
              <option key={id}>{id}</option>
            ))}
          </select>
          <select
            aria-label="Host of rich content"
            className="focus-ring h-control rounded-control bg-control px-2 shadow-control"
            value={switches.host}
            onChange={({ target }) => setQuery(changed('host', target.value))}
          >
            <option value="">No host</option>
            {Object.entries(HOST_LABELS).map(([host, label]) => (
              <option key={host} value={host}>
                {label}
              </option>
            ))}
          </select>
        </fieldset>
        <nav aria-label="Sections" className="flex flex-col">
          {linkTo({ id: '', title: 'Everything' })}
          {[...new Set(sections.map(({ group }) => group))].map((group) => (
            <section key={group} aria-label={group} className="mt-3 flex flex-col">
              <h2 className="px-2 pb-0.5 text-footnote text-muted-foreground">{group}</h2>
              {sections.filter((section) => section.group === group).map(linkTo)}
            </section>
          ))}
        </nav>
      </aside>
      <div className="flex min-w-0 grow justify-center">
        <iframe
          ref={stage}
          title="Pieces"
          className="size-full bg-content"
          style={{ width: stageWidth(switches) }}
          onLoad={({ currentTarget: { contentWindow } }) => contentWindow && followStage(contentWindow)}
        />
      </div>
    </div>
  )
}
