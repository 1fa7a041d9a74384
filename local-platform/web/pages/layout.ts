import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { html, raw } from 'hono/html'

/** Text put into one is escaped; markup put into one is not. */
export type Markup = ReturnType<typeof html>

// Part of each page, so that a page is one request and nothing else of it can meet a fault.
const STYLE = raw(readFileSync(join(import.meta.dirname, 'site.css'), 'utf8'))

export const page = (title: string, body: Markup, head?: Markup) => html`<!doctype html>
<html lang="en">
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width">
  <title>${title}</title>
  <link rel="icon" href="data:,">
  <style>${STYLE}</style>
  ${head}
  <body>${body}</body>
</html>`

/** A page with one card in its middle. */
export const cardPage = (title: string, lead: string, content?: Markup, head?: Markup) =>
  page(
    title,
    html`<main class="alone stack">
      <div class="brand"><span class="ring"></span>Orvek</div>
      <div class="card stack"><h1>${title}</h1><p class="quiet">${lead}</p>${content}</div>
    </main>`,
    head,
  )

const FIELDS = {
  email: html`name="email" type="email" autocomplete="username"`,
  password: html`name="password" type="password" autocomplete="current-password"`,
  newPassword: html`name="password" type="password" autocomplete="new-password" minlength="8"`,
  code: html`name="code" inputmode="numeric" autocomplete="one-time-code"`,
  name: html`name="name" maxlength="80"`,
}

/** Each asks for the keyboard while it is empty, and the first that asks gets it. */
export const input = (label: string, kind: keyof typeof FIELDS, value = '') =>
  html`<label>${label}<input ${FIELDS[kind]} value="${value}" required ${value ? '' : 'autofocus'}></label>`

export const problemLine = (problem: string | undefined) =>
  problem && html`<p class="problem" role="alert">${problem}</p>`

export const facts = (entries: Readonly<Record<string, string>>) =>
  html`<dl>${Object.entries(entries).map(([name, value]) => html`<dt>${name}</dt><dd>${value}</dd>`)}</dl>`

export const notFoundPage = () => cardPage('Nothing here', 'This page does not exist, or it was taken down.')
