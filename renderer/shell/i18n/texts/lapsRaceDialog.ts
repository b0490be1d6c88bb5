/*
 * Holds the text for setting up a race that ends after a number of laps or after a time limit. It
 * runs from the choice of objective through the target, the cutoff options and the initial section
 * to the sectors, and closes with the messages for rejected input. Most keys are the English
 * sentence itself, so rewording a key means rewording it wherever it is looked up. Two long help
 * texts also carry an English string that replaces the sentence in the key, which lets the shown
 * English change while the key stays put.
 */
import type { Texts } from '../texts';

/**
 * The help texts state race rules, so they must change together with those rules. For a 10-lap
 * target with the global finish on, a participant with 7 full laps when the leader completes 10
 * finishes the 8th and stops. For a 60-minute limit, if the leader closes the next lap at 61:30,
 * another's lap closed at 61:10 counts and one at 62:00 does not. With an initial section, the
 * first finish crossing adds no lap, so the second closes lap 1. Input messages split by cause: 0
 * laps is not positive, 2.5 laps is not whole.
 */
export const texts: Texts = {
  'Laps / TT': { es: 'Vueltas / CR', pt: 'Voltas / CR' },
  'Fixed laps or time-trial': { es: 'Vueltas fijas o contrarreloj', pt: 'Voltas fixas ou contrarrelógio' },
  'Create TT/Laps race': {
    es: 'Crear carrera por vueltas o contrarreloj',
    pt: 'Criar corrida por voltas ou contrarrelógio',
  },
  'Add new Laps/TT race': {
    es: 'Nueva carrera por vueltas o contrarreloj',
    pt: 'Nova corrida por voltas ou contrarrelógio',
  },
  'TT / Laps race: Configure fixed-lap or time-trial events with sector checkpoints and a single lap gate.': {
    es: 'Carrera por vueltas o contrarreloj: configura carreras a vueltas fijas o por tiempo, con controles de sector y un único control de vuelta.',
    pt: 'Corrida por voltas ou contrarrelógio: configure corridas de voltas fixas ou por tempo, com controles de setor e um único controle de volta.',
  },
  'Sport type': { es: 'Tipo de deporte', pt: 'Tipo de esporte' },
  'Lap length (meters)': { es: 'Vuelta (metros)', pt: 'Volta (metros)' },
  'Race objective': { es: 'Objetivo de la carrera', pt: 'Objetivo da corrida' },
  'Choose whether the race ends after a lap count or after a time limit.': {
    es: 'Elige si la carrera termina tras un número de vueltas o tras un tiempo límite.',
    pt: 'Escolha se a corrida termina após um número de voltas ou após um tempo limite.',
  },
  'Target laps': { es: 'Vueltas objetivo', pt: 'Voltas previstas' },
  'Time Trial': { es: 'Contrarreloj', pt: 'Contrarrelógio' },
  'Enter the number of laps for the race': {
    es: 'Indica las vueltas de la carrera',
    pt: 'Informe as voltas da corrida',
  },
  'Show checkered flag when the winner finishes target laps': {
    es: 'Mostrar la bandera a cuadros cuando el ganador complete las vueltas',
    pt: 'Mostrar a bandeira quadriculada quando o vencedor completar as voltas',
  },
  'When enabled, the race can trigger a global finish. Once the leader completes the target laps, everyone else finish only current lap.':
    {
      en: 'When enabled, the race ends for everybody: once the leader completes the target laps, all others finish only their current lap.',
      es: 'Si se activa, la carrera termina para todos: cuando el líder completa las vueltas, los demás solo terminan la vuelta en curso.',
      pt: 'Se ativado, a corrida termina para todos: quando o líder completa as voltas, os demais terminam apenas a volta atual.',
    },
  'Target minutes': { es: 'Minutos objetivo', pt: 'Minutos previstos' },
  'Enter total race time in minutes': {
    es: 'Indica la duración en minutos',
    pt: 'Informe a duração em minutos',
  },
  'Enforce cutoff at duration limit': {
    es: 'Aplicar el corte al cumplirse el tiempo',
    pt: 'Aplicar o corte ao fim do tempo',
  },
  'At duration limit the checkered flag is shown and the cutoff is applied after the participant with most laps crosses the LAP GATE checkpoint.':
    {
      en: 'The cutoff applies when the leader completes their next lap after the limit. Laps that others complete before that count.',
      es: 'El corte llega cuando el líder cierra su siguiente vuelta tras cumplirse el tiempo. Las vueltas que otros cierren hasta entonces cuentan.',
      pt: 'O corte acontece quando o líder fecha a próxima volta após o fim do tempo. As voltas que outros fecharem até lá contam.',
    },
  'Mark participants as finished at cutoff': {
    es: 'Dar por finalizados a los participantes en el corte',
    pt: 'Marcar os participantes como finalizados no corte',
  },
  'Initial finish crossing (no lap)': {
    es: 'Pasada inicial por meta (sin vuelta)',
    pt: 'Passagem inicial pela chegada (sem volta)',
  },
  'Initial finish crossing help': {
    es: 'Ayuda sobre la pasada inicial por meta',
    pt: 'Ajuda sobre a passagem inicial pela chegada',
  },
  'The first finish crossing records the initial section without adding a lap': {
    es: 'La primera pasada por meta registra el tramo inicial sin sumar una vuelta',
    pt: 'A primeira passagem pela chegada registra o trecho inicial sem somar uma volta',
  },
  'The initial section does not reset the configured race clock or count towards BEST LAP': {
    es: 'El tramo inicial no reinicia el reloj de la carrera ni cuenta para la MEJOR VUELTA',
    pt: 'O trecho inicial não reinicia o relógio da corrida nem conta para a MELHOR VOLTA',
  },
  'Initial section distance (meters)': {
    es: 'Distancia del tramo inicial (metros)',
    pt: 'Distância do trecho inicial (metros)',
  },
  'Add sectors to the race': { es: 'Añadir sectores a la carrera', pt: 'Adicionar setores à corrida' },
  'Checkpoint already added to the race': {
    es: 'El punto de control ya está en la carrera',
    pt: 'O ponto de controle já está na corrida',
  },
  'Only one lap gate can be added per race': {
    es: 'Solo puede haber un control de vuelta por carrera',
    pt: 'Só pode haver um controle de volta por corrida',
  },
  'No more sectors can be added once the lap gate is defined': {
    es: 'No se pueden añadir más sectores después del control de vuelta',
    pt: 'Não é possível adicionar setores depois do controle de volta',
  },
  'You should define one lap gate checkpoint for the race': {
    es: 'Debes definir un control de vuelta para la carrera',
    pt: 'Defina um controle de volta para a corrida',
  },
  'Race name cannot exceed 20 letters': {
    es: 'El nombre de la carrera no puede superar las 20 letras',
    pt: 'O nome da corrida não pode ter mais de 20 letras',
  },
  'Provide a positive lap length': {
    es: 'Indica un largo de vuelta mayor que cero',
    pt: 'Informe uma extensão de volta maior que zero',
  },
  'Provide a positive number of laps': {
    es: 'Indica un número de vueltas mayor que cero',
    pt: 'Informe um número de voltas maior que zero',
  },
  'Provide a positive number of minutes': {
    es: 'Indica un número de minutos mayor que cero',
    pt: 'Informe um número de minutos maior que zero',
  },
  'Enter a whole number of laps': {
    es: 'Indica un número entero de vueltas',
    pt: 'Informe um número inteiro de voltas',
  },
  'Enter a whole number of minutes': {
    es: 'Indica un número entero de minutos',
    pt: 'Informe um número inteiro de minutos',
  },
  'Provide a positive initial section distance': {
    es: 'Indica una distancia del tramo inicial mayor que cero',
    pt: 'Informe uma distância do trecho inicial maior que zero',
  },
};
