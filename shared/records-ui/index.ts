// Records on the page: fields, pickers, lists and the import of rows. Pages that show an organization's data use it.
export {}
