// Every kind of row that is shown as a chart.
import './dlog-item.tsx';
import './multi-waveform-item.tsx';
import './plotter-item.tsx';
import './waveform-item.tsx';
