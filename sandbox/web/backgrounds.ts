import type { Answer, Handler, Routes } from '../service.ts';

/** Draws a room with the picture's name on the wall. */
const draw =
  (width: number, height: number): Handler =>
  ({ path }): Answer => {
    const name = (path['name'] ?? '').replace('.jpg', '').replace('_', ' ');
    const hue = String((name.charCodeAt(0) * name.length * 7) % 360);
    const size = `width="${String(width)}" height="${String(height)}"`;
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" ${size}>
      <rect ${size} fill="hsl(${hue} 45% 80%)"/>
      <rect ${size} y="75%" fill="hsl(${hue} 35% 55%)"/>
      <text x="50%" y="45%" text-anchor="middle" font-family="sans-serif" font-size="${String(width / 8)}">${name}</text>
    </svg>`;
    return [200, Buffer.from(svg), { 'Content-Type': 'image/svg+xml' }];
  };

/** Pictures that patients can put behind themselves in a visit. */
export const backgroundRoutes: Routes = {
  'GET /telehealth-backgrounds/{height}/{name}': draw(960, 540),
  'GET /telehealth-backgrounds/{height}/portrait/{name}': draw(540, 960),
};
