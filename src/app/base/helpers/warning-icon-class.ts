/** An exclamation mark in a triangle, in the icon font of the data controls. */
export const warningIconClass = 'pi pi-exclamation-triangle';
