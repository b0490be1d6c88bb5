import type { Texts } from '../texts';

/** The panel that shows one participant beside the workspace. */
export const texts: Texts = {
  Participant: { es: 'Participante', pt: 'Participante' },
  'Drag to resize · Double-click to reset': {
    es: 'Arrastra para cambiar el ancho · Doble clic para restablecerlo',
    pt: 'Arraste para mudar a largura · Clique duplo para redefinir',
  },
  'Resize participant drawer': {
    es: 'Cambiar el ancho del panel del participante',
    pt: 'Mudar a largura do painel do participante',
  },
  'Bib #{{bib}}': { es: 'Dorsal {{bib}}', pt: 'Número {{bib}}' },
  'NO RACE': { es: 'SIN CARRERA', pt: 'SEM CORRIDA' },
  'Checked in': { es: 'Registrado', pt: 'Presente' },
  'Open in new tab': { es: 'Abrir en otra pestaña', pt: 'Abrir em outra aba' },
  'Participant has no race': { es: 'El participante no tiene carrera', pt: 'O participante não tem corrida' },
  Rankings: { es: 'Clasificaciones', pt: 'Classificações' },
  Refresh: { es: 'Actualizar', pt: 'Atualizar' },
  'Loading rankings…': { es: 'Cargando las clasificaciones…', pt: 'Carregando as classificações…' },
  'No rankings available': { es: 'No hay clasificaciones', pt: 'Não há classificações' },
};
