import * as L from 'leaflet';
import { MarkerClusterGroup } from 'leaflet.markercluster';
import type { MapPin } from '../../providers/map-state/map-pin';
import { isOnEarth, type Position } from '../../providers/global-vars/positions';
import type { AppSettings } from '../../providers/settings/app-settings';

/** What the user does on the map. */
export interface CanvasEvents {
  tapped(pin: MapPin): void;
  dropped(pin: MapPin, at: Position): void;
  zoomed(zoom: number): void;
}

/** What the map shows. It is compared with what is drawn, so a host may change all of it in place. */
export interface CanvasState extends Position {
  zoom: number;
  mapType: 'hybrid' | 'roadmap' | '';
  pins: readonly MapPin[];
  currentLat: number;
  currentLong: number;
}

interface DrawnPin extends Position {
  pin: MapPin;
  marker: L.Marker;
  icon: string;
  draggable: boolean;
  /** The last drawing that had this pin. */
  seen: number;
}

const PIN = L.point(34, 44);
/** Pins further down, px, lie above others. This is more than the distance of two that cover each other. */
const UNDER_OTHERS = 50;
/** px; how far the point of a window stands over the tip of its pin, and how long that point is. */
const WINDOW_LIFT = 40;
const WINDOW_POINT = 20;
const WINDOW_WIDTH = 240;
/** px for the zoom buttons. */
const BESIDE_WINDOW = 68;
/** px */
const UNDER_PIN = 24;
const CLOSEST_FIT = 19;
/** The ground has no finer pictures; from there on they are enlarged. */
const FINEST_GROUND = 19;
const CLOSEST = 21;
/** The whole of a continent. */
const FARTHEST = 2;
/** px */
const CLUSTER_RADIUS = 100;
const NO_CLUSTERS_FROM = 18;
const CLUSTER = { least: 44, each: 8, kinds: 5 };

const icons = new Map<string, L.Icon>();
function iconOf(url: string): L.Icon {
  let icon = icons.get(url);
  if (!icon) icons.set(url, (icon = L.icon({ iconUrl: url, iconSize: PIN, iconAnchor: [PIN.x / 2, PIN.y - 3] })));
  return icon;
}

/** A disc with the number of its pins, larger with every digit. */
function clusterIcon(count: number): L.DivIcon {
  const digits = Math.min(String(count).length, CLUSTER.kinds);
  const size = CLUSTER.least + CLUSTER.each * (digits - 1);
  const disc = document.createElement('span');
  disc.textContent = String(count);
  disc.style.backgroundImage = `url(assets/img/m${digits}.png)`;
  return L.divIcon({ html: disc, className: 'zv-cluster', iconSize: [size, size] });
}

/** The ground, the pins and the window over one of them, drawn by Leaflet. Used outside Angular's zone. */
export class MapCanvas {
  private readonly map: L.Map;
  private readonly clusters: L.LayerGroup;
  private readonly drawn = new Map<string, DrawnPin>();
  private readonly own: L.Marker;
  private readonly window: L.Popup;
  private readonly resized: ResizeObserver;
  private ground?: { type: string; layer: L.TileLayer };
  private view: Position & { zoom: number };
  private drawing = 0;
  private isZooming = false;
  private windowOf?: string;
  /** Where the pin that was tapped last lies: the others are above it. */
  private lowest = 0;

  constructor(
    element: HTMLElement,
    windowContent: HTMLElement,
    private readonly tiles: AppSettings['mapTiles'],
    private readonly events: CanvasEvents,
    state: CanvasState,
  ) {
    const { latitude, longitude, zoom } = state;
    this.view = { latitude, longitude, zoom };
    this.map = L.map(element, {
      center: [latitude, longitude],
      zoom,
      minZoom: FARTHEST,
      maxZoom: CLOSEST,
      zoomControl: false,
      attributionControl: false,
    });
    L.control.zoom({ position: 'bottomright' }).addTo(this.map);
    if (tiles.credit) L.control.attribution({ prefix: false }).addTo(this.map);
    this.clusters = new MarkerClusterGroup({
      maxClusterRadius: CLUSTER_RADIUS,
      disableClusteringAtZoom: NO_CLUSTERS_FROM,
      showCoverageOnHover: false,
      iconCreateFunction: (cluster) => clusterIcon(cluster.getChildCount()),
    }) as unknown as L.LayerGroup;
    this.clusters.addTo(this.map);
    this.own = L.marker([state.currentLat, state.currentLong], {
      icon: L.icon({ iconUrl: 'assets/img/map-current-location.png', iconSize: [26, 26], iconAnchor: [13, 13] }),
      alt: 'Current location',
      interactive: false,
      keyboard: false,
      // Also under pins that were tapped.
      zIndexOffset: -1e6,
    }).addTo(this.map);
    this.window = L.popup({
      content: windowContent,
      offset: [0, -WINDOW_LIFT],
      minWidth: WINDOW_WIDTH,
      maxWidth: WINDOW_WIDTH,
      closeButton: false,
      closeOnClick: false,
      autoClose: false,
      closeOnEscapeKey: false,
      autoPanPaddingBottomRight: [BESIDE_WINDOW, WINDOW_LIFT],
    });
    this.map.on('zoomanim', () => (this.isZooming = true));
    this.map.on('zoomend', () => {
      this.isZooming = false;
      this.view.zoom = this.map.getZoom();
      events.zoomed(this.view.zoom);
    });
    // A map that was made while its page was hidden, or turned, would stay grey.
    this.resized = new ResizeObserver(() => {
      this.map.invalidateSize({ animate: false });
      // Brings the window and its pin back into sight.
      if (this.windowOf !== undefined) this.window.update();
    });
    this.resized.observe(element);
    // The window grows once it has opened: only then do its texts come.
    this.resized.observe(windowContent);
  }

  draw(state: CanvasState): void {
    this.drawGround(state.mapType || 'roadmap');
    this.drawPins(state.pins);
    if (isOnEarth({ latitude: state.currentLat, longitude: state.currentLong })) {
      const at = this.own.getLatLng();
      if (at.lat !== state.currentLat || at.lng !== state.currentLong)
        this.own.setLatLng([state.currentLat, state.currentLong]);
    }
    const { latitude, longitude, zoom } = state;
    const { view } = this;
    if (latitude === view.latitude && longitude === view.longitude && zoom === view.zoom) return;
    const moved = latitude !== view.latitude || longitude !== view.longitude;
    this.view = { latitude, longitude, zoom };
    if (isOnEarth(state)) this.map.setView(moved ? [latitude, longitude] : this.map.getCenter(), zoom);
  }

  /** Shows all the places, no closer than a few houses. Without any, the map stays as it is. */
  fit(places: readonly Position[]): void {
    this.map.invalidateSize({ animate: false });
    if (places.length === 0) return;
    const bounds = L.latLngBounds(places.map(({ latitude, longitude }) => [latitude, longitude]));
    const open = this.windowOf !== undefined && this.window.getElement();
    // Keeps the window clear of the zoom buttons, except on the narrowest phones, where these step aside.
    const { x: width, y: height } = this.map.getSize();
    const room = Math.min(BESIDE_WINDOW, width - WINDOW_WIDTH - PIN.x);
    const aside = open ? WINDOW_WIDTH / 2 : PIN.x;
    const wanted = (open ? WINDOW_LIFT + WINDOW_POINT + open.offsetHeight : PIN.y) + 8;
    // Whatever the window takes, the pin itself stays in sight.
    const over = Math.min(wanted, height - 9);
    const under = Math.min(UNDER_PIN, height - over - 1);
    this.map.fitBounds(bounds, {
      maxZoom: CLOSEST_FIT,
      paddingTopLeft: [aside, over],
      paddingBottomRight: [open ? aside + Math.max(0, room) : aside, under],
      animate: false,
    });
  }

  goTo({ latitude, longitude }: Position, zoom: number): void {
    this.view.zoom = zoom;
    this.map.setView([latitude, longitude], zoom);
  }

  /** The window stands over one pin, or over none. */
  showWindow(pin: MapPin | undefined): void {
    const drawn = pin && this.drawn.get(pin.id);
    if (!drawn) {
      if (this.windowOf !== undefined) this.map.closePopup(this.window);
      this.windowOf = undefined;
    } else if (drawn.pin.id !== this.windowOf) {
      this.windowOf = drawn.pin.id;
      this.window.setLatLng(drawn.marker.getLatLng()).openOn(this.map);
    } else if (!drawn.marker.getLatLng().equals(this.window.getLatLng() as L.LatLng)) {
      this.window.setLatLng(drawn.marker.getLatLng());
    }
  }

  /** Asks again for the ground, parts of which may not have come without a network. */
  reloadGround(): void {
    this.ground?.layer.redraw();
  }

  remove(): void {
    this.resized.disconnect();
    // Leaflet still ends a zoom that has begun, and needs the map until then.
    if (this.isZooming) this.map.once('zoomend', () => this.map.remove());
    else this.map.remove();
  }

  private drawGround(type: 'hybrid' | 'roadmap'): void {
    if (this.ground?.type === type) return;
    this.ground?.layer.remove();
    const layer = L.tileLayer(this.tiles[type], {
      maxNativeZoom: FINEST_GROUND,
      maxZoom: CLOSEST,
      attribution: this.tiles.credit,
    });
    this.ground = { type, layer: layer.addTo(this.map) };
  }

  /** Only what differs is touched: a pin that stays keeps its marker, and with it a drag or an open window. */
  private drawPins(pins: readonly MapPin[]): void {
    const turn = ++this.drawing;
    const fresh: L.Marker[] = [];
    let count = 0;
    for (const pin of pins) {
      const [latitude, longitude] = [Number(pin.latitude), Number(pin.longitude)];
      if (!pin.latitude || !pin.longitude || !isOnEarth({ latitude, longitude })) continue;
      const drawn = this.drawn.get(pin.id);
      if (drawn?.seen === turn) continue;
      count++;
      if (drawn) this.change(drawn, pin, { latitude, longitude }, turn);
      else fresh.push(this.make(pin, { latitude, longitude }, turn));
    }
    if (this.drawn.size > count)
      for (const [id, { marker, seen }] of this.drawn) {
        if (seen === turn) continue;
        this.clusters.removeLayer(marker);
        this.drawn.delete(id);
      }
    if (fresh.length) (this.clusters as unknown as MarkerClusterGroup).addLayers(fresh as never[]);
  }

  private make(pin: MapPin, at: Position, seen: number): L.Marker {
    const marker = L.marker([at.latitude, at.longitude], {
      icon: iconOf(pin.markerIcon),
      draggable: !!pin.draggable,
      autoPan: true,
      alt: [pin.toolTipHeader, pin.infoText].filter(Boolean).join(' ') || 'Pin',
    });
    const drawn: DrawnPin = { pin, marker, icon: pin.markerIcon, draggable: !!pin.draggable, seen, ...at };
    this.drawn.set(pin.id, drawn);
    marker.on('click', () => {
      this.putUnderOthers(marker);
      this.events.tapped(drawn.pin);
    });
    if (pin.draggable) this.followDrags(drawn);
    return marker;
  }

  /**
   * Several visits to one house lie on each other: the next tap reaches the next one. Where pins are gathered, a tap on
   * their number spreads them.
   */
  private putUnderOthers(marker: L.Marker): void {
    if (this.map.getZoom() >= NO_CLUSTERS_FROM) marker.setZIndexOffset((this.lowest -= UNDER_OTHERS));
  }

  private followDrags(drawn: DrawnPin): void {
    const { marker } = drawn;
    marker.on('drag', () => {
      if (this.windowOf === drawn.pin.id) this.window.setLatLng(marker.getLatLng());
    });
    marker.on('dragend', () => {
      const { lat, lng } = marker.getLatLng().wrap();
      this.events.dropped(drawn.pin, { latitude: lat, longitude: lng });
    });
  }

  private change(drawn: DrawnPin, pin: MapPin, { latitude, longitude }: Position, seen: number): void {
    drawn.pin = pin;
    drawn.seen = seen;
    if (drawn.latitude !== latitude || drawn.longitude !== longitude) {
      [drawn.latitude, drawn.longitude] = [latitude, longitude];
      drawn.marker.setLatLng([latitude, longitude]);
    }
    if (drawn.icon !== pin.markerIcon) drawn.marker.setIcon(iconOf((drawn.icon = pin.markerIcon)));
  }
}
