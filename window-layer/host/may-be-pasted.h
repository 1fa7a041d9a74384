/** The message by which a page's process tells whether what it selects now may be pasted with the middle button. */
#define MAY_BE_PASTED "may-be-pasted"
