/** The app's own icons, drawn like those of ionicons. */
export const OWN_ICONS = {
  'zv-ac':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><rect x="2" y="3" width="20" height="18" rx="3"/><circle cx="10" cy="12" r="5"/><path d="M10 7v10M5.7 9.5l8.6 5M14.3 9.5l-8.6 5" stroke-width="1.5"/><path d="M18.5 8v8"/></svg>',
  'zv-caution':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M12 3 22 20.5H2Z" fill="#deaf18" stroke="#7a5c00" stroke-width="1.5"/><path d="M12 9.5v4.5M12 17.3v.1" stroke="#0e1b2a" stroke-width="2.4"/></svg>',
  'zv-clamp-meter':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M9.5 11.5C6.5 10 5.8 6 8.2 2.5M14.5 11.5c3-1.5 3.7-5.5 1.3-9"/><rect x="8" y="11" width="8" height="11" rx="2"/><path d="M10.8 14.5h2.4"/></svg>',
  'zv-coaf':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><circle cx="8" cy="12" r="7" fill="currentColor" stroke="none"/><path d="M10 10.3a2.5 2.5 0 1 0 0 3.4" stroke="#fff" stroke-width="1.6"/><circle cx="17" cy="12" r="6" fill="#fff" stroke-width="1.5"/><ellipse cx="17" cy="12" rx="1.7" ry="2.3" stroke-width="1.6"/></svg>',
  'zv-delta':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="3" stroke-linecap="round" stroke-linejoin="round"><path d="m12 4 8.5 16h-17z"/></svg>',
  'zv-efficiency':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M3 17a9 9 0 0 1 14.8-6.9" stroke="#3c7a0a" stroke-width="2.6"/><path d="M19.5 12a9 9 0 0 1 1.5 5" stroke="#c3ccd6" stroke-width="2.6"/><path d="M11.5 10c.5 2.5 4 3.5 4 7a3.6 3.6 0 0 1-7.2 0c0-2.8 2.7-3.8 3.2-7Z" fill="#ff7a00" stroke="#a84f00" stroke-width="1"/></svg>',
  'zv-fan':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="currentColor"><path transform="rotate(20 12 12)" d="M10.8 8.9C8 8.6 6.5 6.7 6.9 4.4 7.4 2.2 9.6 1.1 11.9 1.7c2.9.8 3.8 3.5 2.3 5.5-.8 1-1.3 1.1-1.5 1.8Z"/><path transform="rotate(110 12 12)" d="M10.8 8.9C8 8.6 6.5 6.7 6.9 4.4 7.4 2.2 9.6 1.1 11.9 1.7c2.9.8 3.8 3.5 2.3 5.5-.8 1-1.3 1.1-1.5 1.8Z"/><path transform="rotate(200 12 12)" d="M10.8 8.9C8 8.6 6.5 6.7 6.9 4.4 7.4 2.2 9.6 1.1 11.9 1.7c2.9.8 3.8 3.5 2.3 5.5-.8 1-1.3 1.1-1.5 1.8Z"/><path transform="rotate(290 12 12)" d="M10.8 8.9C8 8.6 6.5 6.7 6.9 4.4 7.4 2.2 9.6 1.1 11.9 1.7c2.9.8 3.8 3.5 2.3 5.5-.8 1-1.3 1.1-1.5 1.8Z"/><circle cx="12" cy="12" r="2"/></svg>',
  'zv-flag-black':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M5 3v19" stroke="#000"/><path d="M5 3.5c4-2 6.5 2 15 0v10c-8.5 2-11-2-15 0Z" fill="#000" stroke="none"/></svg>',
  'zv-flag-green':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M4 2.5V22" stroke="#080"/><path d="M5 3.5h16v10.5H5Z" fill="#fff" stroke="#080" stroke-width="1.5"/><path d="M5 3.5h4v3.5H5zM13 3.5h4v3.5h-4zM9 7h4v3.5H9zM17 7h4v3.5h-4zM5 10.5h4V14H5zM13 10.5h4V14h-4z" fill="#080" stroke="none"/></svg>',
  'zv-flag-red':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M5 3v19" stroke="#800"/><path d="M5 3.5c4-2 6.5 2 15 0v10c-8.5 2-11-2-15 0Z" fill="#800" stroke="none"/><path d="m10 6 5 5m0-5-5 5" stroke="#fff"/></svg>',
  'zv-flag-yellow':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M5 3v19" stroke="#7a5c00"/><path d="M5 3.5c4-2 6.5 2 15 0v10c-8.5 2-11-2-15 0Z" fill="#deaf18" stroke="#7a5c00" stroke-width="1.2"/></svg>',
  'zv-heat-pump':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><rect x="2" y="3" width="20" height="18" rx="3"/><path d="M17 9H7m3-3L7 9l3 3M7 15h10m-3-3 3 3-3 3"/></svg>',
  'zv-instrument':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><rect x="5" y="2" width="14" height="20" rx="3"/><path d="M8.5 6h7v4.5h-7ZM9 14.5v.01M12 14.5v.01M15 14.5v.01M9 18v.01M12 18v.01M15 18v.01"/></svg>',
  'zv-leaf':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M21.5 2.5c.8 9.5-2.5 16.5-10 16.5-2.2 0-3.9-.7-5-1.8C1.8 9.5 8.5 2.6 21.5 2.5Z" fill="currentColor" stroke="none"/><path d="M3 21.5 6.5 17.2" /><path d="M8.2 15.2c2-2.8 4.4-4.9 7.3-6.5" stroke="#fff"/></svg>',
  'zv-manifold':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><circle cx="6.5" cy="7" r="4.5"/><circle cx="17.5" cy="7" r="4.5"/><path d="M6.5 7 8 5.5M17.5 7 16 5.5M3 16.5h18M6.5 11.5V22M12 16.5V22M17.5 11.5V22"/></svg>',
  'zv-metering-device':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M12 5V2.5M9.5 2.5H16"/><path d="M7 10.5a5 5 0 0 1 10 0Z"/><path d="M12 10.5v5"/><path d="M2.5 12.5v8L12 16.5l9.5 4v-8L12 16.5Z"/></svg>',
  'zv-printer':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M6 9V2.5h12V9M6 18H4a2 2 0 0 1-2-2v-5a2 2 0 0 1 2-2h16a2 2 0 0 1 2 2v5a2 2 0 0 1-2 2h-2"/><path d="M6 14h12v7.5H6Z"/></svg>',
  'zv-probe':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M5 8.5h5.5a3.5 3.5 0 0 1 0 8H5Z"/><path d="M14 12.5h8M8 8.5V5M4.5 5h7"/></svg>',
  'zv-refrigerant-tank':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M8 2h8M12 2v3.5" /><path d="M10 5.5h4l.4 1.7c2.2.6 3.6 2.1 3.6 4.3V20a2 2 0 0 1-2 2H8a2 2 0 0 1-2-2v-8.5c0-2.2 1.4-3.7 3.6-4.3Z" style="fill:var(--zv-refrigerant,none)"/><path d="M6 16.5h12"/></svg>',
  'zv-scale':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M4 21h16a2 2 0 0 0 2-2v-2H2v2a2 2 0 0 0 2 2ZM9 17V8.5a3 3 0 0 1 6 0V17M10.5 3h3M12 3v2.5"/></svg>',
  'zv-stability':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><path d="M2 13c.7-5 1.5-7.5 2.7-7.5 2 0 2 13 4.3 13 2 0 1.8-10 3.8-10 1.7 0 1.6 6.5 3.2 6.5 1.4 0 1.4-3 3-3h3"/><path d="M2 3h20M2 21h20" stroke-width="1.5" stroke-dasharray="1.5 3.2"/></svg>',
  'zv-target':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><circle cx="12" cy="12" r="6.5"/><path d="M12 2v4M12 18v4M2 12h4M18 12h4"/></svg>',
  'zv-thermostat':
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"><rect x="2.5" y="2.5" width="19" height="19" rx="5"/><circle cx="12" cy="12" r="5.5"/><path d="m12 12 2.5-2.5"/></svg>',
};
