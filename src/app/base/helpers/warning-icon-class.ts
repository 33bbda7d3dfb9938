/** A triangle with an exclamation mark, in the icon font of the data controls. */
export const warningIconClass = 'pi pi-exclamation-triangle';
