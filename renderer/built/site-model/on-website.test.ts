/*
 * Checks which item paths are left to a company's own web site, and that the address of a page
 * there takes the company's slug as its subdomain.
 */
import { expect, test } from 'vitest'
import { parseFrameMenu } from './frames'
import { companySiteAddress, pathsOnWebsite } from './on-website'
import { parseSectionList } from './sections'

test('forms, files and links are on the website, pages and what stands in front of a section are not', () => {
  const placements = ['space', 'form', 'file', 'link', 'quick_page', 'portal_page'].map((item_kind) => ({
    id: item_kind,
    item_kind,
    path: `/forms/${item_kind}`,
  }))
  // Its path is the section's own, so pathsOnWebsite leaves it out although it is a form, the kind
  // that puts /forms/form in the result.
  const front = { id: 'front', item_kind: 'form', path: '/forms' }
  const sections = parseSectionList([{ id: 'forms', path: '/forms', placements: [front, ...placements] }])
  const menu = parseFrameMenu({ status: 'ok', items: [{ id: 'tides', kind: 'dashboard', path: '/tides/table' }] })
  expect([...pathsOnWebsite(sections, menu)]).toEqual(['/forms/form', '/forms/file', '/forms/link', '/tides/table'])
})

test('a company has a site of its own', () => {
  expect(new URL(companySiteAddress('northwind', '/forms/offer'))).toMatchObject({
    hostname: 'northwind.orvek.localhost',
    pathname: '/forms/offer',
  })
})
