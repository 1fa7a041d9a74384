// Through which door of the store each menu item writes. "nav" writes nothing, and "group" only opens a submenu.

type ItemsByDoor = Readonly<Record<string, string>>

/**
 * Written by door because many items share one, and turned round below into a map from item to
 * door for each menu. The items in a text are split at single spaces: under recordActions,
 * "copy-link open open-new-tab" gives three entries that all lead to "nav". A second space in a
 * row would therefore add an item with an empty name. An item belongs under one door of its menu,
 * since a later door would replace the earlier one in the map. The same item may stand in several
 * menus with different doors, as "duplicate" does for tables, records and views.
 */
const ITEMS_BY_DOOR: Readonly<Record<string, ItemsByDoor>> = {
  /** Of a table. */
  objectActions: {
    // biome-ignore lint/suspicious/noTemplateCurlyInString: the item stands for one of each destination.
    nav: 'open open-new-tab copy-link history where-used built-on.${destination}',
    group: 'organize manage built-on danger',
    'custom.record_update': 'rename',
    'custom.table_duplicate': 'duplicate',
    'custom.table_move': 'move',
    'table.favorite': 'favorite',
    'table.share.grant': 'share',
    'custom.io_export': 'export',
    'custom.io_import_begin': 'import',
    'table.column.add': 'add-column',
    'custom.field_update': 'settings',
    'custom.view_designate': 'make-default',
    'table.archive': 'archive',
  },
  /** Of a record. */
  recordActions: {
    nav: 'copy-link open open-new-tab',
    'table.row.archive': 'archive',
    'table.row.create': 'duplicate',
    'custom.migrate_extract_parent': 'extract-parent',
    'custom.record_history': 'history',
    'table.row.update': 'link-record',
    'custom.migrate_merge': 'merge',
    'custom.migrate_retype': 'move-to-table',
    'custom.record_reparent': 'move-under',
    'custom.doc_render_document': 'print-layout',
    'custom.migrate_split': 'split',
  },
  /** Of a saved view. */
  viewActions: {
    nav: 'open-page share-link',
    'table.view.archive': 'archive',
    'custom.view_declare': 'copy-settings lock personal rename section',
    'table.view.save': 'duplicate',
  },
  /** Of the cells, columns, rows and the selection of a data table. */
  gridMenus: {
    group: 'cell column row selection table',
    nav: 'cell-copy cell-filter col-sort-asc col-sort-clear col-sort-desc row-copy row-copy-link row-open sel-copy',
    'table.row.update':
      'cell-clean cell-clear cell-cut cell-paste col-clean row-link row-rename sel-clear sel-cut sel-fill-down sel-paste',
    'custom.field_history': 'cell-history',
    'custom.view_look_set': 'col-autofit col-freeze col-hide col-move-left col-move-right',
    'table.column.archive': 'col-delete',
    'table.ai_column.run': 'col-fill-ai',
    'table.column.add': 'col-insert-left col-insert-right table-add-column',
    'table.column.rename': 'col-rename',
    'table.column.retype': 'col-retype',
    'custom.table_row_label_set': 'col-row-label',
    'custom.field_update': 'col-settings',
    'table.row.archive': 'row-archive',
    'table.row.create': 'row-duplicate row-insert-above row-insert-below table-new-record',
    'custom.migrate_extract_parent': 'row-extract-parent',
    'custom.record_history': 'row-history',
    'custom.migrate_merge': 'row-merge',
    'custom.migrate_retype': 'row-move-table',
    'custom.record_reparent': 'row-move-under',
    'custom.doc_render_document': 'row-print-layout',
    'table.row_template.save': 'row-save-template',
    'custom.migrate_split': 'row-split',
  },
}

/** By menu, then by item. */
export const MENU_ITEM_DOORS: Readonly<Record<string, ReadonlyMap<string, string>>> = Object.fromEntries(
  Object.entries(ITEMS_BY_DOOR).map(([menu, doors]) => [
    menu,
    new Map(Object.entries(doors).flatMap(([door, items]) => items.split(' ').map((item) => [item, door] as const))),
  ]),
)
