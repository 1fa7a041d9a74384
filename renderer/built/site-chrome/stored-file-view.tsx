import { STORED_CSS_ATTRIBUTE } from '@quendal/code-runtime/stored-css'
import {
  interpretStoredPage,
  pageClientModuleBody,
  readStoredHtmlPage,
  type StoredPageNode,
  storedPageHookValues,
} from '@quendal/code-runtime/stored-page'
import { recordOf, textOr } from '@quendal/data/stored-values'
import { flag } from '@quendal/design-system/attributes'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { type ReactNode, useEffect, useMemo } from 'react'
import { LOGIN_PATH } from '../site-model/site-path'
import type { PageFile } from '../site-model/templates'
import type { DrawContext, DrawnViewer, FileRole, SiteDataForFiles } from './draw-context'
import { drawFlatNodes } from './flat-nodes'
import { HtmlPageView, PAGE_BOX } from './html-page-view'
import { readPageTree, type StoredPageTree, unknownPageParts } from './page-tree'
import { passesReportGate } from './report-gate'
import type { SiteIslands, SiteParts } from './site-parts'
import { FileStand } from './stand'
import { scopedStoredCss } from './stored-css'

export interface StoredFileViewProps {
  file: PageFile
  data: SiteDataForFiles
  /** The company's. */
  slug: string
  editor?: boolean
  role: FileRole
  islands?: SiteIslands | null
  parts: SiteParts
}

const NOT_A_TREE = 'the stored tree is not a page tree v1'
const NOT_PUBLISHED = 'This file has not been published in a form this site can draw.'
const MOST_REPORTED = 5

/** One of the files that a company's site is made of: its header, its footer or a page. */
export function StoredFileView(props: StoredFileViewProps) {
  const { file, role, editor = false, parts } = props
  const name = `${file.id}@v${file.version}`
  const stamp = file.stamp ?? name
  const html = useMemo(() => readStoredHtmlPage(file.compiled), [file])
  const tree = useMemo(() => (html ? null : readPageTree(file.compiled)), [file, html])
  const css = useMemo(() => scopedStoredCss(role, stamp, file.css ?? ''), [role, stamp, file])
  const drawing = useDrawing(props, html ? 'html' : tree)
  const { sourcePick: SourcePick } = parts

  useReports(drawing.errors, { role, name, editor, parts })

  return (
    <div
      className="contents"
      data-orvek-source={stamp}
      data-orvek-source-role={role}
      data-orvek-source-draft={flag(editor)}
      {...{ [STORED_CSS_ATTRIBUTE]: css.scope }}
    >
      {editor && <meta name="referrer" content="no-referrer" />}
      {file.css && <style data-orvek-source-css="">{css.css}</style>}
      <HostBoundary key={stamp} what={`file ${name}`} fallback={<FileStand message={NOT_PUBLISHED} />}>
        {html ? <HtmlPageView file={file} html={html} editor={editor} parts={parts} /> : drawing.content}
      </HostBoundary>
      {editor && tree && SourcePick && <SourcePick file={file} />}
    </div>
  )
}

const isStand = (node: StoredPageNode) => node.t === 'stand'

function useDrawing(
  { file, data, slug, editor = false, role, islands = null, parts }: StoredFileViewProps,
  tree: StoredPageTree | 'html' | null,
): { content: ReactNode; errors: readonly string[] } {
  return useMemo(() => {
    if (tree === 'html') return { content: null, errors: [] }
    if (!tree) return { content: <FileStand message={NOT_PUBLISHED} />, errors: [NOT_A_TREE] }
    const errors: string[] = []
    const unknown = unknownPageParts(tree)
    if (unknown.length > 0) errors.push(`unknown parts: ${unknown.join(', ')}`)
    const nodes = interpretStoredPage(tree, recordOf(data), {
      onError: (line) => errors.push(line),
      sources: editor,
    })
    const context = drawContext({ data, slug, editor, islands, parts, errors })
    const [whole] = nodes.length === 1 ? nodes.filter(isStand) : []
    let content: ReactNode = whole?.t === 'stand' ? <FileStand message={whole.msg} /> : drawFlatNodes(nodes, context)
    content = withClientCode(content, tree, file, data, context)
    if (role === 'page') {
      content = (
        <div data-orvek-page-slot="" className={PAGE_BOX}>
          {content}
        </div>
      )
    }
    return { content, errors }
  }, [tree, file, data, slug, editor, role, islands, parts])
}

function drawContext({
  data,
  ...given
}: Pick<DrawContext, 'slug' | 'editor' | 'islands' | 'parts' | 'errors'> & { data: SiteDataForFiles }): DrawContext {
  const [nav, signIn, viewer] = [recordOf(data.nav), recordOf(data.signIn), recordOf(data.viewer)]
  const text = (name: keyof DrawnViewer) => textOr(viewer[name], null)
  return {
    ...given,
    homeHref: textOr(nav.home, '/'),
    signInHref: textOr(nav.signInHref, LOGIN_PATH),
    notice: textOr(signIn.notice, null),
    viewer: {
      signedIn: viewer.signedIn === true,
      related: viewer.related === true,
      email: text('email'),
      avatarUrl: text('avatarUrl'),
      accountHref: text('accountHref'),
      homeHref: text('homeHref'),
      homeLabel: text('homeLabel'),
    },
  }
}

/** Around a file that has browser code of its own, where the page can run it. */
function withClientCode(
  content: ReactNode,
  tree: StoredPageTree,
  { id, version }: PageFile,
  data: SiteDataForFiles,
  { parts, editor, islands, viewer, slug, homeHref }: DrawContext,
): ReactNode {
  const { clientFile: ClientFile } = parts
  if (!tree.client || !ClientFile) return content
  const addresses = { profileHref: islands?.profileHref, signInHref: islands?.signIn?.loginHref }
  const file = {
    frameModule: pageClientModuleBody(tree.client),
    data: storedPageHookValues(tree, recordOf(data), addresses),
    origin: `site_page:${id}@v${version}`,
    editor,
    signOut: viewer.signedIn ? { slug, redirectTo: homeHref } : null,
  }
  return <ClientFile file={file}>{content}</ClientFile>
}

interface ReportedFile extends Pick<StoredFileViewProps, 'role' | 'parts'> {
  /** The file's id with its version. */
  readonly name: string
  readonly editor: boolean
}

/** Tells the page of a published file's faults. Who edits the file sees them in their places. */
function useReports(errors: readonly string[], { role, name, editor, parts }: ReportedFile): void {
  const { reportError } = parts
  useEffect(() => {
    if (editor || !reportError) return
    for (const line of new Set(errors.slice(0, MOST_REPORTED))) {
      if (!passesReportGate(role, name, line)) continue
      queueMicrotask(() => reportError(new Error(`site_page ${role} ${name}: ${line}`)))
    }
  }, [errors, editor, reportError, role, name])
}
