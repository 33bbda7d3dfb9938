import { Layer } from 'konva/lib/Layer';
import { Stage } from 'konva/lib/Stage';
import type { Vector2d } from 'konva/lib/types';
import type { Board } from './board';

export interface Size {
  readonly width: number;
  readonly height: number;
}

/** The place on the page where an open board is shown, as large as the element "stage-parent" lets it be. */
export class Scene {
  readonly stage: Stage;
  /** Holds what is being drawn: on the board's layer all shapes would be drawn again at every move. */
  readonly tools = new Layer();
  private readonly parent = document.getElementById('stage-parent');
  private readonly resizing = new ResizeObserver(() => {
    this.fit();
  });

  constructor(
    containerId: string,
    private readonly board: Board,
    private size: Size,
    /** Whether this patient shares. If so, the scene fills the whole place; if not, it keeps its proportions. */
    private readonly myShare: boolean,
  ) {
    this.stage = new Stage({ container: containerId });
    this.fit(); // before it gets its layers: each would take the memory of the whole scene
    this.stage.add(board.layer, this.tools);
    if (this.parent) this.resizing.observe(this.parent);
  }

  get scale(): Vector2d {
    return this.stage.scale();
  }

  /** In pixels of the screen. */
  get pointer(): Vector2d {
    return this.stage.getPointerPosition() ?? { x: 0, y: 0 };
  }

  /** In units of the scene. */
  get position(): Vector2d {
    return this.stage.getRelativePointerPosition() ?? { x: 0, y: 0 };
  }

  /** The pointer's place, moved so that something of this size isn't cut off at the edge. */
  positionFor({ width, height }: Size): Vector2d {
    const { x, y } = this.position;
    return { x: Math.min(x, this.size.width - width), y: Math.min(y, this.size.height - height) };
  }

  resize(size: Size): void {
    this.size = size;
    this.fit();
  }

  /** Keeps the board's shapes. */
  close(): void {
    this.resizing.disconnect();
    this.board.layer.remove();
    this.stage.destroy();
  }

  private fit(): void {
    const { width, height } = this.size;
    if (!this.parent || !width || !height) return;
    const { clientWidth, clientHeight } = this.parent;
    const whole = { width: clientWidth, height: clientHeight };
    const factor = Math.min(clientWidth / width, clientHeight / height);
    this.stage.size(this.myShare ? whole : { width: width * factor, height: height * factor });
    this.stage.scale({ x: this.stage.width() / width, y: this.stage.height() / height });
  }
}
