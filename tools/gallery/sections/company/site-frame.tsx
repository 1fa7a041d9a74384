/*
 * Draws sample company sites from the built templates, each in an iframe of its own. The templates
 * are loaded as page trees with the module and turned into page files by name; a site takes its
 * header, footer and page from these and wraps them in the frame. The iframe copies the gallery's
 * attributes and styles when it mounts, and the site is then drawn into its body through a portal.
 * Below the sites, the platform marks and tiles are listed by their keys.
 */
import { type ReactNode, useCallback, useState } from 'react'
import { createPortal } from 'react-dom'
import { companyPageParts } from '../../../../renderer/built/company-page/page-parts'
import {
  type DrawnFileProps,
  PLATFORM_MARKS,
  PLATFORM_TILES,
  PlatformMarkRaw,
  PlatformMarkTile,
  SiteFrame,
  StoredFileView,
} from '../../../../renderer/built/site-chrome'
import { parseKpiBoard } from '../../../../renderer/built/site-data/kpi-board'
import { parseFrameMenu } from '../../../../renderer/built/site-model/frames'
import { templatePageFile } from '../../../../renderer/built/site-model/templates'
import { pretendSite } from '../../../../renderer/built/templates/testing/pretend-site'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Companies’ sites'

/**
 * Eager loading puts the default exports here directly, with the file path as key, so the page
 * files can be built without waiting.
 */
const TREES = import.meta.glob<unknown>('../../../../renderer/built/templates/*.tsx', {
  query: '?page-tree',
  import: 'default',
  eager: true,
})

/**
 * Keeps the file name without its ending: a path that ends in "/templates/home.tsx" gives "home".
 */
const templateOf = (path: string) => path.split('/').at(-1)?.replace('.tsx', '') ?? ''

const FILES = Object.fromEntries(
  Object.entries(TREES).map(([path, compiled]) => [templateOf(path), templatePageFile(templateOf(path), { compiled })]),
)

/**
 * A name without a loaded template still gets a page file, made without a compiled tree.
 */
const fileOf = (key: string) => FILES[key] ?? templatePageFile(key)

const MENU = parseFrameMenu({
  status: 'ok',
  items: [
    { id: 'a', path: '/resources/olive-oil', title: 'Keeping olive oil', kind: 'space' },
    { id: 'b', path: '/resources/olive-oil/cold', title: LONG_NAME, kind: 'space', parent_id: 'a', depth: 1 },
    { id: 'c', path: '/resources/catalogue', title: 'Autumn catalogue', kind: 'file' },
  ],
})

/**
 * Declared outside the components so that its identity stays the same. A new function on each
 * render would be a new component type to React, which would mount the file again.
 */
const File = (props: DrawnFileProps) => <StoredFileView {...props} parts={companyPageParts} />

interface PageProps {
  template: string
  path?: string
  isEmpty?: boolean
}

/**
 * An empty site has no menu, and the home path has no crumbs. The current id "a" is the first menu
 * item, whose path is also the parent of item "b". The board is passed on only if the parser
 * returned one.
 */
function Site({ template, path = '/resources', isEmpty }: PageProps) {
  const data = pretendSite(path, isEmpty)
  const board = parseKpiBoard({ tables: [{ table_id: 't', title: 'Enquiries', total: 42, weeks: [1, 2, 4, 3, 6] }] })
  return (
    <SiteFrame
      slug="northwind"
      base=""
      styleVars={null}
      menu={isEmpty ? null : MENU}
      currentId="a"
      crumbs={path === '/' ? null : [{ label: 'Home', path: '/' }, data.nav.here]}
      files={{ header: fileOf('header'), footer: fileOf('footer'), data }}
      link={(props) => <a {...props} />}
      file={File}
    >
      <StoredFileView
        {...({ role: 'page' } as const)}
        file={fileOf(template)}
        data={data}
        slug="northwind"
        parts={companyPageParts}
        islands={{ organizationId: 'o', kpis: board && { kpis: board, linkBase: '', admin: true } }}
      />
    </SiteFrame>
  )
}

/** A site is a whole page, and looks at the width of its window. So each has a window of its own. */
function InWindow({ width, children }: { width?: number; children: ReactNode }) {
  const [body, setBody] = useState<HTMLElement>()
  // The callback has to stay the same between renders. React calls a changed ref with null and
  // then with the frame again, which would append the styles once more each time.
  const watch = useCallback((frame: HTMLIFrameElement | null) => {
    const page = frame?.contentDocument
    // React also calls this with null when the iframe goes away.
    if (!page) return
    // The theme, the direction and the size of text.
    for (const { name, value } of document.documentElement.attributes) page.documentElement.setAttribute(name, value)
    // Appending the nodes themselves would move them out of the gallery's own document, and a
    // shallow clone would leave a style element without its text.
    for (const style of document.querySelectorAll('style, link[rel="stylesheet"]'))
      page.head.append(style.cloneNode(true))
    // Setting the body causes the second render, the first one that has a place for the children.
    setBody(page.body)
  }, [])
  return (
    <iframe ref={watch} title="Site" style={{ width: width ?? '100%' }} className="h-160 max-w-full rounded-xl border">
      {body && createPortal(children, body)}
    </iframe>
  )
}

/**
 * The chosen template drives the two windows under the select, one with content and one empty. The
 * pair above them stays on "resources", once at full width and once at 360 pixels, where width
 * rules inside the frame see a narrow window.
 */
export default function SiteFrames() {
  const [template, setTemplate] = useState('home')
  return (
    <>
      <Example title="A company’s site" note="With a menu beside the page, or above it where there is no room.">
        <InWindow>
          <Site template="resources" />
        </InWindow>
        <InWindow width={360}>
          <Site template="resources" />
        </InWindow>
      </Example>
      <Example title="The standard pages" note="Those that a company shows until it makes its own.">
        <label className="flex w-full items-center gap-2">
          Page
          <select className="rounded border p-1" value={template} onChange={({ target }) => setTemplate(target.value)}>
            {Object.keys(FILES).map((key) => (
              <option key={key}>{key}</option>
            ))}
          </select>
        </label>
        <InWindow>
          <Site template={template} path="/" />
        </InWindow>
        <InWindow>
          <Site template={template} path="/" isEmpty />
        </InWindow>
      </Example>
      <Example title="Platforms">
        {Object.keys(PLATFORM_MARKS).map((key) => (
          <PlatformMarkRaw key={key} platform={key} title={key} />
        ))}
        {[...Object.keys(PLATFORM_TILES), 'website', 'unknown'].map((key) => (
          <PlatformMarkTile key={key} platform={key} title={key} />
        ))}
      </Example>
    </>
  )
}
