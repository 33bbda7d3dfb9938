/*
 * Draws the link buttons of a grid row and hands their clicks to the grid's `editing`. A click
 * goes no further than its button, so the row around it doesn't react as well.
 */
import { Component, computed, input } from '@angular/core';
import type { Grid } from './grid';

/** The buttons at the end of a row. */
@Component({
  selector: 'kpt-row-commands',
  template: `
    @for (command of commands(); track command.text) {
      <button type="button" class="kpt-link" (click)="$event.stopPropagation(); command.run()">
        {{ command.text }}
      </button>
    }
  `,
})
export class RowCommandsComponent {
  readonly grid = input.required<Grid>();
  readonly rowKey = input<unknown>();
  readonly data = input.required<object>();
  readonly isNew = input(false);

  protected readonly commands = computed(() => {
    const [{ editing, settings }, key, data] = [this.grid(), this.rowKey(), this.data()];
    const { mode, allowUpdating, allowDeleting, deleteRow } = settings().editing;
    const edit = { text: 'Edit', run: () => void editing.start(key, data) };
    const remove = { text: deleteRow, run: () => void editing.deleteRow(key, data) };
    const save = { text: 'Save', run: () => void editing.save() };
    const cancel = {
      text: 'Cancel',
      run: () => {
        editing.cancel();
      },
    };
    // Comes before the permissions, so a row that is being filled in offers neither Edit nor the
    // delete command.
    if (this.isNew() || editing.isRowEdited(key)) return [save, cancel];
    // Edit also needs the 'row' mode. If nothing is allowed, the list is empty and no button is
    // drawn.
    return [...(allowUpdating && mode === 'row' ? [edit] : []), ...(allowDeleting ? [remove] : [])];
  });
}
