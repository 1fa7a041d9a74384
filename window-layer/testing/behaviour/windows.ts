import { expect, test } from 'vitest'
import type { AppEvents, PageEvents, WindowEvents } from '../../port'
import { noteEvents, openWindow, type Side } from '../stage'

export function windows({ start, site }: Side): void {
  test('a window counts at once, is made hidden, and is ready to show with its own page', async () => {
    const { layer } = await start()
    const created = noteEvents<AppEvents>(layer.app, ['window-created'])
    const window = layer.windows.create({ title: 'Mine', contentSize: { width: 640, height: 480 } })
    const notes = noteEvents<WindowEvents>(window, ['ready-to-show', 'shown', 'focus'])
    expect({ all: layer.windows.all(), created, visible: window.isVisible() }).toEqual({
      all: [window],
      created: ['window-created'],
      visible: false,
    })
    expect(window.contentSize()).toEqual({ width: 640, height: 480 })

    await window.page.load(site().address('/'))
    expect(notes).toEqual(['ready-to-show'])
    window.show()
    await expect.poll(() => notes).toEqual(['ready-to-show', 'shown', 'focus'])
    expect({ title: window.title(), focused: layer.windows.focused() }).toEqual({ title: 'Mine', focused: window })
  })

  test('bounds come back as they were set, and not below the smallest size', async () => {
    const { layer } = await start()
    layer.menus.setApplicationMenu([{ role: 'edit-menu' }])
    const bounds = { x: 120, y: 90, width: 700, height: 500 }
    const { window } = openWindow(layer, {}, { bounds, minimumSize: { width: 400, height: 300 } })
    const barHeight = 500 - window.contentSize().height
    await expect.poll(() => window.isFocused()).toBe(true)
    const notes = noteEvents<WindowEvents>(window, ['moved', 'resized'])
    expect(window.bounds()).toEqual(bounds)

    window.setBounds({ x: 200.4, y: 150, width: 100, height: 450 })
    const placed = { x: 200, y: 150, width: 400, height: 450 }
    expect(window.bounds()).toEqual(placed)
    await expect.poll(() => notes.slice(0, 2)).toEqual(['moved', 'resized'])
    await expect
      .poll(() => ({ bounds: window.bounds(), normalBounds: window.normalBounds() }))
      .toEqual({ bounds: placed, normalBounds: placed })
    expect(window.contentSize()).toEqual({ width: 400, height: 450 - barHeight })
  })

  test('minimising and restoring are told', async () => {
    const { window } = openWindow((await start()).layer)
    const notes = noteEvents<WindowEvents>(window, ['restored'])
    await expect.poll(() => window.isFocused()).toBe(true)
    window.minimize()
    await expect
      .poll(() => ({ minimized: window.isMinimized(), focused: window.isFocused() }))
      .toEqual({ minimized: true, focused: false })
    window.restore()
    window.focus()
    await expect
      .poll(() => ({ minimized: window.isMinimized(), focused: window.isFocused(), notes }))
      .toEqual({ minimized: false, focused: true, notes: ['restored'] })
  })

  test('the close button tells "closing", destroying does not, and the pages of views live on', async () => {
    const { layer, pressCloseButton } = await start()
    const [pressed, destroyed] = [openWindow(layer, {}, { title: 'Pressed' }), openWindow(layer)]
    const notes = noteEvents<AppEvents>(layer.app, ['all-windows-closed'])
    for (const { window } of [pressed, destroyed]) noteEvents<WindowEvents>(window, ['closing', 'closed'], notes)

    await pressCloseButton(pressed.window)
    await expect.poll(() => notes).toEqual(['closing', 'closed'])
    destroyed.window.destroy()
    destroyed.window.show()
    expect(notes.slice(2)).toEqual(['closed', 'all-windows-closed'])
    expect({ visible: destroyed.window.isVisible(), destroyed: destroyed.window.page.isDestroyed() }).toEqual({
      visible: false,
      destroyed: true,
    })
    await destroyed.page.load(site().address('/'))
  })

  test('views lie in the order added, belong to one window, and leave it when their page closes', async () => {
    const { layer } = await start()
    const [first, second] = [openWindow(layer), openWindow(layer)]
    first.window.addView(second.view)
    expect({ first: first.window.views(), second: second.window.views() }).toEqual({
      first: [first.view, second.view],
      second: [],
    })
    first.window.addView(first.view)
    expect(first.window.views().map(({ page }) => page.id)).toEqual([second.page.id, first.page.id])
    await second.page.load(site().address('/'))
    second.page.close()
    expect(first.window.views().map(({ page }) => page.id)).toEqual([first.page.id])
    await expect(second.page.load(site().address('/'))).rejects.toMatchObject({ code: -3 })
    await expect(second.page.evaluate('1')).rejects.toThrow('gone')
  })

  test('a window that comes forward gives the keyboard back to the view that had it', async () => {
    const { layer } = await start()
    const { window, page } = openWindow(layer)
    const strip = layer.windows.createView({})
    window.addView(strip)
    strip.setBounds({ x: 0, y: 0, width: 600, height: 36 })
    await expect.poll(() => page.isFocused()).toBe(true)
    strip.page.focus()
    await expect
      .poll(() => ({ page: page.isFocused(), strip: strip.page.isFocused() }))
      .toEqual({ page: false, strip: true })

    const other = openWindow(layer).window
    await expect
      .poll(() => [other.isFocused(), window.isFocused(), strip.page.isFocused()])
      .toEqual([true, false, false])
    const notes = noteEvents<AppEvents>(layer.app, ['window-focused'])
    noteEvents<PageEvents>(strip.page, ['focus'], notes)
    window.focus()
    await expect.poll(() => notes).toEqual(['window-focused', 'focus'])
  })
}
