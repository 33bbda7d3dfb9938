/** Whether there is room beside a page's column, for the menu or a visit's chat. Styles ask for `width >= 1200px`. */
export const isAtDesk = () => innerWidth >= 1200;
